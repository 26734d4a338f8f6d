/// <reference types="vite/client" />
// Brings Vant's component tags into the templates' types.
import 'vant'
