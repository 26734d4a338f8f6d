import { rpx } from '@/runtime'

/** Lets callers give a length in the layout's own unit, which inline styles don't know. */
export const toLength = (length: string) => length.replace(/([\d.]+)rpx/g, (_, units: string) => rpx(+units))
