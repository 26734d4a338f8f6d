import type { GraphSource } from './source'

async function ask(question: string, sent: object) {
  const response = await fetch(`/sandbox/graph/${question}`, { method: 'POST', body: JSON.stringify(sent) })
  return (await response.json()).data
}

export const sandboxSource: GraphSource = {
  findModels: (search, limit) => ask('models', { ...search, limit }),
  findNodes: (label, name, limit) => ask('nodes', { label, name, limit }),
}
