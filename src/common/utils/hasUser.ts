/**
 * Whether the ids of people name this one. The backend sends them as a list of numbers or texts, as text joined by
 * commas, or as a single one.
 */
export const hasUser = (ids: unknown, userId: string | number | undefined) =>
  userId !== undefined &&
  (Array.isArray(ids) ? ids : String(ids ?? '').split(',')).some(id => String(id).trim() === String(userId))
