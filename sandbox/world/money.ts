export const toWholeCents = (yuan: number) => Math.round(yuan * 100) / 100
