import { fileURLToPath } from 'node:url'
import { loadEnv, type Plugin } from 'vite'
import type { GraphSettings } from './settings'

const page = (name: string) => fileURLToPath(new URL(`${name}.html`, import.meta.url))

function readSettings(mode: string, root: string): GraphSettings {
  const env = loadEnv(mode, root, 'GRAPH_')
  const account = { url: env.GRAPH_URL ?? '', user: env.GRAPH_USER ?? '', password: env.GRAPH_PASSWORD ?? '' }
  return {
    ...account,
    defaultModel: env.GRAPH_DEFAULT_MODEL || 'QH-20T',
    example: {
      url: env.GRAPH_EXAMPLE_URL || account.url,
      user: env.GRAPH_EXAMPLE_USER || account.user,
      password: env.GRAPH_EXAMPLE_PASSWORD || account.password,
    },
  }
}

/**
 * Builds the graph search beside the app, as documents with files of their own: neither the database's driver nor its
 * account reaches a file of the app.
 */
export function graphSearch(): Plugin {
  return {
    name: 'graph-search',
    config(config, { command, mode }) {
      const settings = readSettings(mode, config.root ?? process.cwd())
      const define = { GRAPH_SETTINGS: JSON.stringify(settings) }
      const defineForApp = { 'import.meta.env.VITE_GRAPH_SEARCH': JSON.stringify(settings.url && 'on') }
      if (command !== 'build') return { define: { ...define, ...defineForApp } }
      return {
        define: defineForApp,
        builder: {
          async buildApp({ build, environments }) {
            await build(environments.client!)
            await build(environments.graphSearch!)
          },
        },
        environments: {
          graphSearch: {
            consumer: 'client',
            define,
            build: {
              emptyOutDir: false,
              copyPublicDir: false,
              assetsDir: 'graph-search/assets',
              license: { fileName: 'graph-search/licenses.md' },
              rolldownOptions: {
                input: [page('index'), page('simple-example')],
                output: { codeSplitting: true },
              },
            },
          },
        },
      }
    },
  }
}
