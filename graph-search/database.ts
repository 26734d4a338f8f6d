import neo4j, { type EagerResult, type Node, type RecordShape } from 'neo4j-driver'
import type { DatabaseAccount } from './settings'
import type { GraphNode, GraphSource } from './source'

/** A name as it stands in a query; a back quote may also come as its escape. */
const quote = (name: string) => `\`${name.replace(/\\u+0060/g, '`').replaceAll('`', '``')}\``

const toNode = ({ elementId, labels, properties }: Node): GraphNode => ({
  id: elementId,
  label: labels[0] ?? '',
  attributes: properties,
})

/** Whoever waits longer would rather be told, and try again himself. */
const patience = 20_000

const silence = () =>
  new Promise<never>((_, reject) => {
    setTimeout(() => reject(new Error('The graph database keeps silent')), patience)
  })

export function openDatabase({ url, user, password }: DatabaseAccount): GraphSource {
  const driver = neo4j.driver(url, neo4j.auth.basic(user, password), {
    maxTransactionRetryTime: 3000,
    // Ids may have more digits than a number holds.
    useBigInt: true,
    // By itself the driver encrypts from https alone, and on an iPhone the app's pages have a scheme of their own.
    ...(!url.includes('+s') && { encrypted: location.protocol !== 'http:' }),
  })

  async function query<Row extends RecordShape>(text: string, parameters: object) {
    const answer = driver.executeQuery<EagerResult<Row>>(text, parameters, { routing: 'READ' })
    const { records } = await Promise.race([answer, silence()])
    return records.map(record => record.toObject())
  }

  return {
    async findModels({ name, code }, limit) {
      const rows = await query<{ model: Node; codes: Node[] }>(
        `MATCH (model:产品型号${name && ' {name: $name}'})
        ${code ? '' : 'OPTIONAL '}MATCH (model)-[:故障代码]->(code:故障代码${code && ' {name: $code}'})
        WITH model, code ORDER BY model.name, code.name LIMIT $limit
        RETURN model, collect(code) AS codes`,
        { name, code, limit: BigInt(limit) },
      )
      return rows.map(({ model, codes }) => ({ model: toNode(model), codes: codes.map(toNode) }))
    },
    async findNodes(label, name, limit) {
      const rows = await query<{ node: Node }>(
        `MATCH (node:${quote(label)} {name: $name}) RETURN node LIMIT $limit`,
        { name, limit: BigInt(limit) },
      )
      return rows.map(row => toNode(row.node))
    },
  }
}
