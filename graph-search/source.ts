import type { DatabaseAccount } from './settings'

export type Attributes = Record<string, unknown>

export interface GraphNode {
  id: string
  label: string
  /** What the database knows of the node; `name` always identifies it. */
  attributes: Attributes
}

/** A product model and the fault codes that lead from it. */
export interface ModelCodes {
  model: GraphNode
  codes: GraphNode[]
}

/** Both as typed; an empty one stands for any. */
export interface SearchParams {
  /** The product model. */
  name: string
  /** The fault code. */
  code: string
}

export interface GraphSource {
  /** At most `limit` codes in all. */
  findModels(search: SearchParams, limit: number): Promise<ModelCodes[]>
  /** The nodes of one label and name. */
  findNodes(label: string, name: string, limit: number): Promise<GraphNode[]>
}

/** The configured graph database, or the sandbox's. */
export async function openSource(account: DatabaseAccount): Promise<GraphSource> {
  if (!account.url) return (await import('./sandboxSource')).sandboxSource
  return (await import('./database')).openDatabase(account)
}
