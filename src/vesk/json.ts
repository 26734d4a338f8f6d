/** JSON text of a `T`: the form in which records cross to the client and back. */
export type Json<T> = string & { readonly json?: T }

/** The fields of a record; what the client leaves out keeps the model's default. */
export type Fields<T> = {
  [Key in keyof T as T[Key] extends (...args: never[]) => unknown ? never : Key]?: T[Key]
}

export const toJson = <T>(value: T) => JSON.stringify(value) as Json<T>

export const fromJson = <T>(json: Json<T>) => JSON.parse(json) as T

/** What the client lists; nothing where it answers with an empty text or null. */
export const items = <T>(json: Json<T[] | null>): T[] => (json && fromJson(json)) || []

/** A record of the client as one of our models; one without values where the client has none. */
export const one = <T extends object>(Model: new () => T, json: Json<Fields<T>>): T =>
  Object.assign(new Model(), json && fromJson(json))

/** Records of the client as our models. */
export const list = <T extends object>(Model: new () => T, json: Json<Fields<T>[] | null>): T[] =>
  items(json).map(fields => Object.assign(new Model(), fields))
