export interface WindowStyle {
  /** `custom`: the page draws its own top area; `transparent`: the bar lies over the page. */
  bar?: 'custom' | 'transparent'
  barColor?: string
  barText?: 'black' | 'white'
  /** Text colour of the phone's status bar, where the page draws its own top area. */
  statusText?: 'black' | 'white'
  background?: string
  /** Shows above the page when it is pulled down past its top. */
  topBackground?: string
  bounce?: false
  /** A button at the right of the bar; the page gives it its text and its action. */
  button?: 'text' | 'icon'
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
