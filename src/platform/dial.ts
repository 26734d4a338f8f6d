/** Hands a number to the phone's dialler, where the user starts the call. */
export function dial(phone: string | number) {
  location.href = `tel:${encodeURIComponent(String(phone).replace(/[^\d+*#,;]/g, ''))}`
}
