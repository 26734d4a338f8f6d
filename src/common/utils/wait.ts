export const wait = (milliseconds: number) => new Promise<void>(resolve => setTimeout(resolve, milliseconds))

/** Until the app has nothing else to do. */
export const untilIdle = () =>
  'requestIdleCallback' in globalThis
    ? new Promise<void>(resolve => requestIdleCallback(() => resolve()))
    : wait(2000)

/** After the frame that is being made: what somebody has asked for is shown first. */
export const afterPaint = (act: () => void) => void requestAnimationFrame(() => setTimeout(act))
