import { getPages, navigateBack } from '@/runtime'

/** Goes back to the page at `path`, as it was left; `open` opens it where it doesn't lie below. */
export function returnTo(path: string, open: (path: string) => void) {
  const pages = getPages()
  const index = pages.findLastIndex(page => page.path === path)
  if (index >= 0) navigateBack(pages.length - 1 - index)
  else open(path)
}
