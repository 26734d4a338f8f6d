import { reactive, readonly, watch } from 'vue'
import { addBackLayer } from './backLayers'
import { livePages, topPage, type Page } from './openPages'
import { letGoOn } from './work'

/** What lies over the pages: the toast, the spinners and the dialogs waiting for an answer. */
interface FeedbackState {
  toast?: { id: number; text: string; icon?: ToastIcon }
  /** Every piece of work that a page waits for; the page shows the latest that has words. */
  loadings: { id: number; page?: string; text: string }[]
  modals: ModalRequest[]
  sheets: SheetRequest[]
}

type ToastIcon = 'success' | 'fail'

interface ToastOptions {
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

interface ModalAnswer {
  confirm: boolean
  value: string
}

interface SheetOptions {
  title?: string
  /** An explanation above the choices. */
  content?: string
  items: string[]
  /** Index of the item that is the present choice. */
  chosen?: number
}

interface Question<Answer> {
  id: number
  /** The page that asks; the question goes with it. None while no page is open. */
  page?: string
  answer: (answer: Answer) => void
}

export type ModalRequest = ModalOptions & Question<ModalAnswer>
type SheetRequest = SheetOptions & Question<number>

const state = reactive<FeedbackState>({ loadings: [], modals: [], sheets: [] })
let nextId = 1
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** For the components that draw all this. */
export const feedback = readonly(state) as Readonly<FeedbackState>

/** Shows a short message; an empty text shows nothing. A message that is still there stays and doesn't blink. */
export function toast(text = '', { icon, duration = 2000 }: ToastOptions = {}) {
  if (!text) return
  if (state.toast?.text !== text) state.toast = { id: nextId++, text, icon }
  clearTimeout(toastTimer)
  toastTimer = setTimeout(() => (state.toast = undefined), duration)
}

/**
 * Shows the spinner over the content of the page on top, and blocks it, until the returned function is called. Title
 * bar and tabs stay in reach, and other pages see nothing of it.
 */
export function showLoading(text = '') {
  const id = nextId++
  state.loadings.push({ id, page: topPage.value?.id, text })
  return () => {
    const index = state.loadings.findIndex(loading => loading.id === id)
    if (index >= 0) state.loadings.splice(index, 1)
  }
}

function ask<T>(queue: Question<T>[], request: object, dismissed: T) {
  const answered = new Promise<T>(resolve => {
    const id = nextId++
    const page = topPage.value
    const answer = (value: T) => {
      const index = queue.findIndex(item => item.id === id)
      if (index >= 0) queue.splice(index, 1)
      removeLayer()
      stopWatching()
      resolve(value)
    }
    const removeLayer = addBackLayer(() => answer(dismissed), page)
    const stopWatching = watch(livePages, pages => !pages.includes(page as Page) && page && answer(dismissed))
    queue.push({ ...request, id, page: page?.id, answer })
  })
  return letGoOn(() => answered)
}

/** Asks for a confirmation; leaving the dialog or its page counts as a refusal. */
export const showModal = (options: ModalOptions) =>
  ask<ModalAnswer>(state.modals, options, { confirm: false, value: '' })

/** Offers a choice; answers the index of the chosen item, −1 when none was chosen. */
export const showActionSheet = (options: SheetOptions) => ask<number>(state.sheets, options, -1)
