import { reactive, readonly } from 'vue'
import { addBackLayer } from './backLayers'

/** What lies over all pages: the toast, the one spinner, and the dialogs waiting for an answer. */
interface FeedbackState {
  toast?: { id: number; text: string; icon?: ToastIcon }
  loading?: { text: string }
  modals: ModalRequest[]
  sheets: SheetRequest[]
}

export type ToastIcon = 'success' | 'fail'

export interface ToastOptions {
  icon?: ToastIcon
  /** Milliseconds; 2,000 when not given. */
  duration?: number
}

export interface ModalOptions {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  /** False leaves only the confirm button. */
  showCancel?: boolean
  /** Colours the confirm button as a warning, for what can't be taken back. */
  danger?: boolean
  /** Asks for a text; the answer comes back as `value`. */
  input?: { placeholder?: string; value?: string; maxlength?: number }
}

export interface ModalAnswer {
  confirm: boolean
  value: string
}

export interface SheetOptions {
  title?: string
  items: string[]
  /** Index of the item that is the present choice. */
  chosen?: number
}

export interface ModalRequest extends ModalOptions {
  id: number
  answer: (answer: ModalAnswer) => void
}

export interface SheetRequest extends SheetOptions {
  id: number
  answer: (index: number) => void
}

const state = reactive<FeedbackState>({ modals: [], sheets: [] })
let nextId = 1
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** For the component that draws all this. */
export const feedback = readonly(state) as Readonly<FeedbackState>

/** Shows a short message; an empty text shows nothing. */
export function toast(text = '', { icon, duration = 2000 }: ToastOptions = {}) {
  if (!text) return
  state.toast = { id: nextId++, text, icon }
  clearTimeout(toastTimer)
  toastTimer = setTimeout(() => (state.toast = undefined), duration)
}

/** Shows the spinner and blocks touches until `hideLoading`; a second call only changes the text. */
export function showLoading(text = '') {
  state.loading = { text }
}

export function hideLoading() {
  state.loading = undefined
}

function ask<T>(queue: { id: number }[], request: object, dismissed: T) {
  return new Promise<T>(resolve => {
    const id = nextId++
    const answer = (value: T) => {
      const index = queue.findIndex(item => item.id === id)
      if (index >= 0) queue.splice(index, 1)
      removeLayer()
      resolve(value)
    }
    const removeLayer = addBackLayer(() => answer(dismissed))
    queue.push({ ...request, id, answer } as { id: number })
  })
}

/** Asks for a confirmation; leaving the dialog counts as a refusal. */
export const showModal = (options: ModalOptions) =>
  ask<ModalAnswer>(state.modals, options, { confirm: false, value: '' })

/** Offers a choice; answers the index of the chosen item, −1 when none was chosen. */
export const showActionSheet = (options: SheetOptions) => ask<number>(state.sheets, options, -1)
