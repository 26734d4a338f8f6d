/** Longitude and latitude in GCJ-02. */
export type Position = readonly [longitude: number, latitude: number]

/** A position as the backend writes it, "120.58,31.3"; nothing for anything else. */
export function parsePosition(text: unknown): Position | undefined {
  const [longitude, latitude] = Array.isArray(text) ? text : String(text ?? '').split(',')
  const position = [Number(longitude), Number(latitude)] as const
  return longitude && latitude && position.every(Number.isFinite) ? position : undefined
}
