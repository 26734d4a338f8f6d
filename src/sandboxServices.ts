/** What the sandbox plays while no setting names the real service, and where. Without a sandbox nobody would answer. */
export const sandboxServices = {
  WEBSITE_URL: '/website',
  SPEECH_HOST: '',
  MAP_TILES: '/tiles/{z}/{x}/{y}.svg',
  GEOCODING_HOST: '',
  CAMERA_PLAYER: '/camera-player/',
  CUSTOMER_SERVICE_HOST: '',
}
