/** Copies plain data, also out of reactive state; fields without a value are dropped. */
export const deepCopy = <T>(value: T): T => JSON.parse(JSON.stringify(value)) as T
