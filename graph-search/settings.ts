export interface DatabaseAccount {
  /** Bolt address; while it is empty the sandbox answers. */
  url: string
  user: string
  password: string
}

export interface GraphSettings extends DatabaseAccount {
  /** What the very first search looks for. */
  defaultModel: string
  /** The database of `simple-example`. */
  example: DatabaseAccount
}

declare const GRAPH_SETTINGS: GraphSettings

/** The `GRAPH_…` variables at build time (see `.env.example`), which no file of the app receives. */
export const settings = GRAPH_SETTINGS
