/** Shows a number on the app's icon where the phone or browser can; 0 removes it. */
export function setAppBadge(count: number) {
  // Only installed apps may set a badge; elsewhere the call is refused, which nobody needs to know.
  navigator.setAppBadge?.(count).catch(() => {})
}
