const weekdays = ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六']

// By hand: with each message all conversations are dated again, for which dayjs is too slow.

const midnightOf = (time: Date) => new Date(time).setHours(0, 0, 0, 0)
const clockOf = (time: Date) =>
  [time.getHours(), time.getMinutes()].map(part => String(part).padStart(2, '0')).join(':')

/** The day, as shortly as can be; empty for today. */
function dayName(time: Date) {
  const now = new Date()
  const age = Math.round((midnightOf(now) - midnightOf(time)) / 86_400_000)
  if (age === 0) return ''
  if (age === 1) return '昨天'
  if (age > 1 && age < 7) return weekdays[time.getDay()]!
  const day = `${time.getMonth() + 1}月${time.getDate()}日`
  return time.getFullYear() === now.getFullYear() ? day : `${time.getFullYear()}年${day}`
}

const minuteOf = (timestamp: number) => Math.floor(timestamp / 60_000)
let latest = { minute: NaN, now: NaN, text: '' }

/** The time of a message, as a line between messages. Those that arrive together mostly share it. */
export function timeFormat(timestamp: number) {
  const [minute, now] = [minuteOf(timestamp), minuteOf(Date.now())]
  if (latest.minute !== minute || latest.now !== now) {
    const time = new Date(timestamp)
    latest = { minute, now, text: `${dayName(time)} ${clockOf(time)}`.trim() }
  }
  return latest.text
}

/** The time of a conversation or a file, which has little room. */
export function dateFormat(timestamp: number) {
  const time = new Date(timestamp)
  return dayName(time) || clockOf(time)
}

/** Bytes in the unit that people read. */
export function humanSize(size: number) {
  const units = ['B', 'KB', 'MB', 'GB']
  let unit = 0
  let value = size
  while (value >= 1024 && unit < units.length - 1) {
    value /= 1024
    unit++
  }
  return `${unit ? Number(value.toFixed(1)) : value} ${units[unit]}`
}

const pictures = 'png jpg jpeg gif webp bmp'
/** Pictures that most phones can't show: each opens them in the viewer that it has. */
const rarePictures = 'heic heif svg tif tiff'
const videos = 'mp4 mov m4v 3gp webm mkv avi'
const words = 'doc docx rtf wps'
const sheets = 'xls xlsx csv et'
const slides = 'ppt pptx dps'
const sounds = 'mp3 wav m4a aac amr ogg flac wma'
const archives = 'zip rar 7z tar gz'

const icons: Record<string, string> = {
  image: `${pictures} ${rarePictures}`,
  video: videos,
  word: words,
  excel: sheets,
  ppt: slides,
  audio: sounds,
  archive: archives,
  pdf: 'pdf',
  psd: 'psd',
  ai: 'ai',
  apk: 'apk',
  ipa: 'ipa',
  exe: 'exe',
}

const isAmong = (extensions: string, extension: string) =>
  extensions.split(' ').includes(extension.toLowerCase())

/** The file below /assets/images/filetypes/ for an extension with its dot, or for a name without one. */
export function getFiletypeIcon(extension: string) {
  const icon = Object.keys(icons).find(name => isAmong(icons[name]!, extension.replace('.', '')))
  return `${icon ?? 'unknow'}.png`
}

/** What a file is sent as, by its extension without a dot; nothing for one that can't be sent. */
export function getMediaType(extension: string) {
  if (isAmong(pictures, extension)) return 'pic'
  if (isAmong(videos, extension)) return 'video'
  // Drawings and programs of machines travel between workshops, too.
  const documents = [
    words,
    sheets,
    slides,
    sounds,
    archives,
    rarePictures,
    'txt md pdf psd ai dwg dxf stp step igs nc',
  ]
  return documents.some(extensions => isAmong(extensions, extension)) ? 'doc' : undefined
}

export const extensionOf = (name: string) => name.slice(name.lastIndexOf('.') + 1)

/** What the lists show of a file. */
export const describeFile = ({ name, size }: { name: string; size: number }) => ({
  _sizeStr: humanSize(size),
  _fileIconName: getFiletypeIcon(name.slice(name.lastIndexOf('.'))),
})
