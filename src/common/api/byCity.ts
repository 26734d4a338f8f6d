import type { Id } from './operation'

/** For `send`: where the backend lists what is in a region, it wants the four digits that a whole city shares. */
export const byCity = <Query extends { areaCode?: Id }>(query: Query) => ({
  ...query,
  areaCode: String(query.areaCode ?? '').slice(0, 4),
})
