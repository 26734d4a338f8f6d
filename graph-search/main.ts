import '@/platform/olderWebViews'
import { createApp } from 'vue'
import GraphSearch from './GraphSearch.vue'
import '@/styles/global.css'

createApp(GraphSearch).mount('#app')
