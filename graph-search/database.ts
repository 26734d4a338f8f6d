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

export function openDatabase({ url, user, password }: DatabaseAccount): GraphSource {
  const driver = neo4j.driver(url, neo4j.auth.basic(user, password), {
    connectionTimeout: 15_000,
    // Ids may have more digits than a number holds.
    useBigInt: true,
  })

  async function query<Row extends RecordShape>(text: string, parameters: object) {
    const { records } = await driver.executeQuery<EagerResult<Row>>(text, parameters, { routing: 'READ' })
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
