/** Text as a PDF wants it for a font that every viewer brings along. */
const hex = (text: string) =>
  [...text].map(character => character.charCodeAt(0).toString(16).padStart(4, '0')).join('')

/**
 * The number of chapters is free: manual gives each one a line of its own.
 */
const chapters = ['第一章 安全须知', '第二章 参数说明', '第三章 报警与处理', '第四章 定期保养']

/** A PDF of one page. */
export function manual(title: string) {
  // Each Td is relative to the line before, so below the title at 760 the chapters land at 728,
  // 696, 664 and 632.
  const lines = chapters.map(chapter => `0 -32 Td <${hex(chapter)}> Tj`).join(' ')
  const page = `BT /F 22 Tf 60 760 Td <${hex(title)}> Tj /F 13 Tf ${lines} ET`
  const font = '/BaseFont/STSong-Light'
  // Objects refer to one another by their place here, counted from 1: '3 0 R' is the third entry,
  // the page. Moving an entry breaks these references.
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>',
    `<</Length ${page.length}>>stream\n${page}\nendstream`,
    `<</Type/Font/Subtype/Type0${font}/Encoding/UniGB-UCS2-H/DescendantFonts[6 0 R]>>`,
    `<</Type/Font/Subtype/CIDFontType0${font}/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>/FontDescriptor 7 0 R>>`,
    '<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[0 -200 1000 900]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 80>>',
  ]
  // Text goes in as hex, so the file is plain ASCII and its length in characters is also the byte
  // offset that xref needs.
  let file = '%PDF-1.4\n'
  const offsets = objects.map((object, index) => {
    const offset = String(file.length).padStart(10, '0')
    file += `${index + 1} 0 obj${object}endobj\n`
    return `${offset} 00000 n \n`
  })
  // Seven objects and the free entry 0 make 8.
  const size = objects.length + 1
  return `${file}xref\n0 ${size}\n0000000000 65535 f \n${offsets.join('')}trailer<</Size ${size}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF`
}
