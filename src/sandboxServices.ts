/** Outside services that the sandbox plays, and where. */
export const sandboxServices = {
  WEBSITE_URL: '/website',
  SPEECH_HOST: '',
  MAP_TILES: '/tiles/{z}/{x}/{y}.svg',
  GEOCODING_HOST: '',
  CAMERA_PLAYER: '/camera-player/',
  CUSTOMER_SERVICE_HOST: '',
  STICKER_URL: '/stickers/index.json',
}
