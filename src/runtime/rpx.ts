/** A length of the 750-unit layout for inline styles; style sheets write `rpx` themselves. */
export const rpx = (units: number) => `${units / 100}rem`
