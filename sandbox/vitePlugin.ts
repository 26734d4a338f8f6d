import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { getRequestListener } from '@hono/node-server'
import {
  loadEnv,
  runnerImport,
  type Plugin,
  type PreviewServer,
  type ResolvedConfig,
  type ViteDevServer,
} from 'vite'
import { sandboxServices } from '../src/sandboxServices.ts'

type Sandbox = typeof import('./app')

const folder = fileURLToPath(new URL('.', import.meta.url))
const entry = `${folder}app.ts`

async function serve(server: ViteDevServer | PreviewServer, load: () => Promise<Sandbox>) {
  const { mountPath, demoAccounts } = await load()
  let loaded: Sandbox
  let answer: ReturnType<typeof getRequestListener>

  server.middlewares.use((request, response, next) => {
    if (!request.url?.startsWith(`${mountPath}/`)) return next()
    load()
      .then(current => {
        // An edited sandbox starts afresh without a restart of the dev server.
        if (current !== loaded) {
          loaded = current
          answer = getRequestListener(current.createSandboxes(), { overrideGlobalObjects: false })
        }
        return answer(request, response)
      })
      .catch(next)
  })

  const printUrls = server.printUrls.bind(server)
  server.printUrls = () => {
    printUrls()
    console.log(`\n${demoAccounts}\n`)
  }
}

/** Surrounds the app with the sandbox's Bluetooth devices. */
const bringDevices = (page: string) =>
  page.replace('</head>', () => `<script>${readFileSync(`${folder}webBluetooth.js`, 'utf8')}</script></head>`)

/** The preview serves a finished build, whose page no other hook reaches. */
function servePage({ middlewares, config }: PreviewServer) {
  middlewares.use((request, response, next) => {
    if (!/^\/(index\.html)?(\?|$)/.test(request.url ?? '')) return next()
    const page = readFileSync(resolve(config.root, config.build.outDir, 'index.html'), 'utf8')
    response.setHeader('Content-Type', 'text/html; charset=UTF-8').end(bringDevices(page))
  })
}

/** What no app for a real backend can do without. */
const needed = {
  VITE_OAUTH_CLIENT: 'nobody can sign in',
  VITE_WEBSITE_URL: 'nobody can read the agreements, and app stores refuse the app',
  VITE_GEOCODING_HOST: 'nobody can say where a repair is wanted',
}

const payee = ['PAYEE_ACCOUNT', 'PAYEE_COMPANY', 'PAYEE_BANK']
const optional = [...Object.keys(sandboxServices), ...payee].map(name => `VITE_${name}`).concat('GRAPH_URL')

/** Says what the app of a deployment lacks, and which addresses lead nowhere. */
function checkSettings({ mode, envDir, logger }: ResolvedConfig) {
  const env = loadEnv(mode, envDir, ['VITE_', 'GRAPH_'])
  if (!env.VITE_BASE_URL)
    return logger.warn(
      'VITE_BASE_URL is missing: the app has no backend but the sandbox of `npm start` (.env.example)',
    )
  for (const [name, address] of Object.entries(env))
    if (/^VITE_.*(URL|(?<!IM_SERVER)_HOST)$/.test(name) && address && !/^https:\/\/.*[^/]$/.test(address))
      logger.warn(`${name} has to begin with https:// and to end without a slash (.env.example)`)
  for (const [name, loss] of Object.entries(needed))
    if (!env[name]) logger.warn(`${name} is missing: ${loss} (.env.example)`)
  const missing = optional.filter(name => !env[name] && !(name in needed))
  if (missing.length)
    logger.warn(`Not set, so that the app will do without: ${missing.join(', ')} (.env.example)`)
}

/**
 * Serves the sandbox beside the app in the mode of that name, in the dev server and in the preview alike. A build that
 * would bundle one of its files fails, whatever the mode.
 */
export function sandbox(): Plugin {
  return {
    name: 'sandbox',
    buildStart() {
      const { name, mode, config } = this.environment
      if (name === 'client' && mode === 'build' && config.mode !== 'sandbox') checkSettings(config)
    },
    async configureServer(server) {
      if (server.config.mode !== 'sandbox') return
      await serve(server, () => server.ssrLoadModule(entry) as Promise<Sandbox>)
    },
    async configurePreviewServer(server) {
      if (server.config.mode !== 'sandbox') return
      const { alias } = server.config.resolve
      const { module } = await runnerImport<Sandbox>(entry, {
        configFile: false,
        logLevel: 'error',
        resolve: { alias },
      })
      await serve(server, async () => module)
      servePage(server)
    },
    transformIndexHtml: (page, { server }) =>
      server?.config.mode === 'sandbox' ? bringDevices(page) : undefined,
    load(id) {
      if (this.environment.mode === 'build' && id.startsWith(folder)) {
        this.error(`${id} belongs to the sandbox and must not reach the app`)
      }
    },
  }
}
