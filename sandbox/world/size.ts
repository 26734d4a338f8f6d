const isLarge = process.env.COMPANY === 'large'

/**
 * Entries that only a large company has, which `COMPANY=large npm start` plays: beside the seeds of whatever the backend
 * answers whole.
 */
export const extra = <Entry>(count: number, make: (index: number) => Entry): Entry[] =>
  Array.from({ length: isLarge ? count : 0 }, (_, index) => make(index))
