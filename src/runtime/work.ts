import { shallowReactive } from 'vue'
import { topPage, type Page } from './openPages'

/** Milliseconds after which somebody wonders whether his tap has counted. */
export const patience = 800

interface Stage {
  /** The one on top, unless somebody knows better: he may have gone elsewhere meanwhile. */
  page?: Page
  isWork: boolean
}

/** What people have asked for and not got yet, and what leaves the page to them in between, in the order of its beginning. */
const stages = shallowReactive<Stage[]>([])

async function during<Result>(isWork: boolean, result: () => Promise<Result>, page = topPage.value) {
  const stage = { page, isWork }
  stages.push(stage)
  try {
    return await result()
  } finally {
    stages.splice(stages.indexOf(stage), 1)
  }
}

/** Whether the person on the page waits for the app. */
export const isAtWork = (page: Page) => stages.findLast(stage => stage.page === page)?.isWork

/**
 * For what somebody has tapped for: until it is done he can tap nothing else on the page, where it would land beside what
 * he had in mind, and after a moment he sees the spinner. Title bar and tabs stay in reach.
 */
export const showWork = <Result>(work: () => Promise<Result>, page?: Page) => during(true, work, page)

/**
 * For a part of it in which the page is his: the app asks him something, or gives him time to read, or is at something that
 * he doesn't wait for.
 */
export const letGoOn = <Result>(rest: () => Promise<Result>, page?: Page) => during(false, rest, page)
