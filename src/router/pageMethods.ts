import { callPage } from '@/runtime'

/** What pages offer to the pages opened from them, by `defineExpose`. */
export interface PageMethods {
  /** Reloads the page's data. */
  downCallback: () => void
}

/**
 * Hands something to the page below the top one, or further down with `callPageAt`. Does nothing where that page does
 * not offer the method.
 */
export const callPageBelow = <Name extends keyof PageMethods>(
  name: Name,
  ...args: Parameters<PageMethods[Name]>
) => callPageAt(1, name, ...args)

export const callPageAt = <Name extends keyof PageMethods>(
  below: number,
  name: Name,
  ...args: Parameters<PageMethods[Name]>
) => callPage(below, name, args) as ReturnType<PageMethods[Name]> | undefined
