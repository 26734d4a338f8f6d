/** `COMPANY=large npm start` plays a company as large as they come, to try lists that the backend answers whole. */
export const isLarge = process.env.COMPANY === 'large'

/** Entries that such a company has beside the usual ones. */
export const extra = <Entry>(count: number, make: (index: number) => Entry): Entry[] =>
  Array.from({ length: isLarge ? count : 0 }, (_, index) => make(index))
