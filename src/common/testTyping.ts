import { nextTick } from 'vue'

/** For tests: types at the end of a field as people do, key by key. "⌫" deletes. */
export async function typeKeys({ element }: { element: Element }, keys: string) {
  const input = element as HTMLInputElement
  for (const key of keys) {
    const isDeleting = key === '⌫'
    input.value = isDeleting ? input.value.slice(0, -1) : input.value + key
    input.setSelectionRange(input.value.length, input.value.length)
    const event = isDeleting ? { inputType: 'deleteContentBackward' } : { inputType: 'insertText', data: key }
    input.dispatchEvent(new InputEvent('input', { ...event, bubbles: true }))
    await nextTick()
  }
}
