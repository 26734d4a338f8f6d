import '@/platform/olderWebViews'
import { createApp, h } from 'vue'
import { rings } from './arrange'
import GraphView from './GraphView.vue'
import { settings } from './settings'
import { openSource } from './source'
import '@/styles/tokens.css'

/** Draws one fault code, to try a graph database without the search around it. */
const name = '4005'
const source = await openSource(settings.example)
const found = await source.findNodes('故障代码', name, 25)
const { places } = rings(found.length)
const nodes = found.map((node, index) => ({
  label: node.label,
  name,
  values: [node],
  isHub: false,
  ...places[index],
}))
createApp(() => h(GraphView, { drawing: { nodes, links: [] } })).mount('#viz')
