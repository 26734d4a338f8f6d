export interface WindowStyle {
  /** `custom`: the page draws its own top area; `transparent`: the bar lies over the page. */
  bar?: 'custom' | 'transparent'
  barColor?: string
  barText?: 'black' | 'white'
  /** Text colour of the phone's status bar, where the page draws its own top area. */
  statusText?: 'black' | 'white'
  background?: string
  bounce?: false
  back?: false
  /** The page lies transparent over the one that opened it. */
  overlay?: true
}

export interface PageEntry extends WindowStyle {
  path: string
  name?: string
  title?: string
}

export type PageQuery = Record<string, string>
