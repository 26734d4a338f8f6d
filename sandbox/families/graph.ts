import type { SearchParams } from '../../graph-search/source'
import type { Backend } from '../backend'
import { createGraph } from '../world/graph'

/** The graph database, as far as the graph search asks it. Like the real one it knows nothing of the app's users. */
export function graph({ app }: Backend) {
  const { models, nodes } = createGraph()

  app.post('/graph/models', async context => {
    const { name, code, limit } = await context.req.json<SearchParams & { limit: number }>()
    let left = limit
    const found = models
      .filter(({ model }) => !name || model.attributes.name === name)
      .map(({ model, codes }) => ({
        model,
        codes: codes.filter(node => (!code || node.attributes.name === code) && left-- > 0),
      }))
    return context.json({ data: found.filter(({ codes }) => codes.length || !code) })
  })

  app.post('/graph/nodes', async context => {
    const { label, name, limit } = await context.req.json<{ label: string; name: string; limit: number }>()
    const found = nodes.filter(node => node.label === label && node.attributes.name === name)
    return context.json({ data: found.slice(0, limit) })
  })
}
