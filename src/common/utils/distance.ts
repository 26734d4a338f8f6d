const earthRadius = 6378.137

type Degrees = number | string

const radians = (degrees: Degrees) => (Number(degrees) * Math.PI) / 180

/** The kilometres between two positions. */
export function getDistance(
  longitude1: Degrees,
  latitude1: Degrees,
  longitude2: Degrees,
  latitude2: Degrees,
) {
  const [from, to] = [radians(latitude1), radians(latitude2)]
  const turn = radians(longitude1) - radians(longitude2)
  const chord = Math.sin((from - to) / 2) ** 2 + Math.cos(from) * Math.cos(to) * Math.sin(turn / 2) ** 2
  return (2 * Math.asin(Math.sqrt(chord)) * earthRadius).toFixed(2)
}
