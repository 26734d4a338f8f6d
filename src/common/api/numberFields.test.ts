// @vitest-environment node
import ts from 'typescript'
import { expect, it } from 'vitest'

/** Where these are text, they are words: no digits that could be taken for a number. */
const wordsElsewhere = ['mode', 'state', 'type']

/** The fields of a table whose keys are data: nobody could read them by their names. */
const anyName = 'any name'

/** What the types say of each field that an operation answers: the first place where it is a number, or text. */
function readTypes() {
  const { config } = ts.readConfigFile('tsconfig.json', ts.sys.readFile)
  const files = ['src/common/api/index.ts']
  const { options } = ts.parseJsonConfigFileContent({ ...config, include: undefined, files }, ts.sys, '.')
  // The types of browser and packages say nothing of answers, and would take most of the time.
  const program = ts.createProgram(files, { ...options, lib: ['lib.es2023.d.ts'], types: [] })
  const checker = program.getTypeChecker()
  const numbers = new Map<string, string>()
  const texts = new Map([[anyName, 'others']])
  const known = new Set<ts.Type>()

  /** What a value may be; of a list, its entries. */
  function variants(type: ts.Type): ts.Type[] {
    if (type.isUnion()) return type.types.flatMap(variants)
    return checker.isArrayLikeType(type)
      ? checker.getTypeArguments(type as ts.TypeReference).flatMap(variants)
      : [type]
  }

  function readField(name: string, type: ts.Type, place: string) {
    const may = (flags: ts.TypeFlags) => variants(type).some(variant => variant.flags & flags)
    const isNumber = may(ts.TypeFlags.NumberLike)
    // What may be either stays as it comes.
    if (isNumber !== may(ts.TypeFlags.String)) {
      const found = isNumber ? numbers : texts
      if (!found.has(name)) found.set(name, place)
    }
    readRecord(type, place)
  }

  function readRecord(type: ts.Type, place: string) {
    for (const variant of variants(type)) {
      if (known.has(variant) || !(variant.flags & (ts.TypeFlags.Object | ts.TypeFlags.Intersection))) continue
      known.add(variant)
      for (const field of checker.getPropertiesOfType(variant))
        readField(field.name, checker.getTypeOfSymbol(field), place)
      for (const { type } of checker.getIndexInfosOfType(variant)) readField(anyName, type, place)
    }
  }

  /** Some operations stand in a table. */
  function readOperations(type: ts.Type, name: string) {
    const [call] = type.getCallSignatures()
    if (call) readRecord(checker.getAwaitedType(call.getReturnType())!, name)
    else
      for (const entry of type.getProperties())
        readOperations(checker.getTypeOfSymbol(entry), `${name}.${entry.name}`)
  }

  const api = checker.getSymbolAtLocation(program.getSourceFile(files[0]!)!)!
  for (const exported of checker.getExportsOfModule(api))
    readOperations(checker.getTypeOfSymbol(exported), exported.name)
  return { numbers, texts }
}

it('reads as a number what the types call one', async () => {
  const { numbers, texts } = readTypes()
  const unclear = [...numbers].filter(([name]) => texts.has(name) && !wordsElsewhere.includes(name))
  expect(unclear.map(([name, place]) => `${name}: number in ${place}, text in ${texts.get(name)}`)).toEqual(
    [],
  )
  // `npx vitest run numberFields -u` writes the file.
  await expect(`${JSON.stringify([...numbers.keys()].toSorted(), null, 2)}\n`).toMatchFileSnapshot(
    './numberFields.json',
  )
})
