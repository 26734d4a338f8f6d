import { shallowRef } from 'vue'
import * as api from '@/common/api'
import { layoutCache } from './caches'

export async function fetchTemplatesFields() {
  const layouts = (await api.getTemplatesFields()) ?? {}
  layoutCache.write(layouts)
  return layouts
}

/** The layouts of entries, by template id. They are there as a rule: the home of the knowledge base has fetched them. */
export function useLayouts() {
  const layouts = shallowRef(layoutCache.read())
  if (!layoutCache.isStored())
    fetchTemplatesFields().then(
      fetched => (layouts.value = fetched),
      () => {},
    )
  return layouts
}
