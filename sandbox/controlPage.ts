import type { Context, Hono } from 'hono'
import { html, raw } from 'hono/html'
import { refuse, Refusal } from './envelope'
import { htmlPage, type Html } from './htmlPage'
import { mountPath } from './paths'

type Fields = Record<string, string>

/** A part of the page on which a person plays the other side: repairmen, providers, the platform, the phone network. */
interface ControlSection {
  /** Names the section in addresses. */
  key: string
  title: string
  render: () => Html
  /** What the forms of the section do; the answer is shown to the person. */
  actions?: Record<string, (fields: Fields) => string>
}

const page = `${mountPath}/control`

/** A button that runs an action of a section with fixed fields. */
export const actionButton = (
  action: string,
  label: string,
  fields: Record<string, string | number> = {},
) => html`
  <form method="post" action="${page}/${action}">
    ${Object.entries(fields).map(([name, value]) => html`<input type="hidden" name="${name}" value="${value}" />`)}
    <button>${label}</button>
  </form>
`

/** A form with inputs of its own. */
export const actionForm = (action: string, label: string, inputs: Html) => html`
  <form class="wide" method="post" action="${page}/${action}">${inputs}<button>${label}</button></form>
`

type Cell = string | number | Html | Html[]

export const table = (heads: string[], rows: Cell[][]) =>
  rows.length
    ? html`<table>
        <tr>
          ${heads.map(head => html`<th>${head}</th>`)}
        </tr>
        ${rows.map(
          row =>
            html`<tr>
              ${row.map(cell => html`<td>${cell}</td>`)}
            </tr>`,
        )}
      </table>`
    : html`<p class="empty">暂无</p>`

export interface Move<T> {
  title: string
  /** In which states of a record it is the other side's turn, or how else that can be told. */
  due: readonly number[] | ((record: T) => boolean)
  /** Seeds say when it happened. */
  run: (record: T, time?: string) => void
}

/** What the other side does with records of one kind, step by step; `action` names the one that takes a step. */
export function createMoves<T>(
  action: string,
  stateOf: (record: T) => unknown,
  moves: Record<string, Move<T>>,
) {
  const isDue = ({ due }: Move<T>, record: T) =>
    typeof due === 'function' ? due(record) : due.includes(Number(stateOf(record)))
  return {
    hasNext: (record: T) => Object.values(moves).some(move => isDue(move, record)),
    buttons: (record: T, id: number) =>
      Object.entries(moves)
        .filter(([, move]) => isDue(move, record))
        .map(([move, { title }]) => actionButton(action, title, { id, move })),
    /** Takes a step and says which. */
    run(record: T, name: string) {
      const move = moves[name] ?? refuse('没有这个操作')
      if (!isDue(move, record)) refuse('该单据已进入其他状态')
      move.run(record)
      return move.title
    },
  }
}

const style = `
  * { box-sizing: border-box }
  body { margin: 0 auto; max-width: 960px; padding: 24px 16px 80px; font-size: 15px; line-height: 1.6; background: #f4f6fa }
  h1 { margin: 0; font-size: 22px }
  header p { margin: 4px 0 16px; color: #667085 }
  nav { position: sticky; top: 0; display: flex; gap: 8px; overflow-x: auto; padding: 8px 0; background: #f4f6fa }
  nav a { padding: 6px 14px; border-radius: 16px; color: #3a6efc; background: #fff; text-decoration: none; white-space: nowrap }
  section { margin-top: 16px; padding: 16px 20px; border-radius: 12px; background: #fff; scroll-margin-top: 56px; overflow-x: auto }
  h2 { margin: 0 0 12px; font-size: 17px }
  table { width: 100%; border-collapse: collapse }
  th { font-weight: 500; text-align: left; color: #667085; white-space: nowrap }
  th, td { padding: 8px 12px 8px 0; border-top: 1px solid #edf0f5; vertical-align: top }
  tr:first-child th { border-top: 0 }
  td form { display: inline-block; margin-right: 6px }
  form.wide { display: flex; flex-wrap: wrap; gap: 10px; margin-bottom: 12px }
  input, select, textarea { flex: 1 1 180px; padding: 8px 10px; border: 1px solid #d5dae3; border-radius: 8px; font: inherit; background: #fff }
  textarea { flex-basis: 100%; min-height: 72px }
  button { padding: 6px 14px; border: 0; border-radius: 8px; font: inherit; color: #fff; background: #3a6efc; cursor: pointer }
  td form + form button { color: #3a6efc; background: #eaf0ff }
  .empty { margin: 0; color: #98a2b3 }
  .note { margin: 12px 0 0; padding: 10px 14px; border-radius: 8px; color: #1c7c54; background: #e4f6ee }
`

/** Keeps the page fresh, except for a section into which somebody types. */
const refresh = `
  addEventListener('input', event => (event.target.closest('section').dataset.edited = true))
  setInterval(async () => {
    if (document.hidden) return
    const next = new DOMParser().parseFromString(await (await fetch(location.pathname)).text(), 'text/html')
    for (const section of next.querySelectorAll('section')) {
      const shown = document.getElementById(section.id)
      if (!shown.dataset.edited) shown.replaceChildren(...section.childNodes)
    }
  }, 3000)
`

/** Serves the page; families add their sections with the function that it answers. */
export function createControlPage(app: Hono) {
  const sections: ControlSection[] = []

  app.get('/control', context =>
    context.html(
      htmlPage(
        '沙箱控制台',
        style,
        html`<header>
            <h1>沙箱控制台</h1>
            <p>在这里扮演另一方：查看短信、发送消息、处理审批。数据保存在内存中，重启后恢复。</p>
          </header>
          <nav>${sections.map(({ key, title }) => html`<a href="#${key}">${title}</a>`)}</nav>
          ${context.req.query('note') && html`<p class="note" role="status">${context.req.query('note')}</p>`}
          ${sections.map(
            ({ key, title, render }) =>
              html`<section id="${key}">
                <h2>${title}</h2>
                ${render()}
              </section>`,
          )}
          <script>
            ${raw(refresh)}
          </script>`,
      ),
    ),
  )

  // A plain address does as well as a form, so that a test or a bookmark can act.
  const act = async (context: Context) => {
    const { section = '', action = '' } = context.req.param() as Fields
    const run = sections.find(one => one.key === section)?.actions?.[action]
    if (!run) return context.notFound()
    const form = context.req.method === 'POST' ? await context.req.parseBody() : {}
    let note: string
    try {
      note = run({ ...context.req.query(), ...(form as Fields) })
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      note = error.mesg
    }
    return context.redirect(`${page}?note=${encodeURIComponent(note)}#${section}`)
  }
  app.on(['GET', 'POST'], '/control/:section/:action', act)

  return (section: ControlSection) => void sections.push(section)
}
