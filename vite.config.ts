import { existsSync, readdirSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import type { Plugin as PostcssPlugin } from 'postcss'
import Components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { graphSearch } from './graph-search/vitePlugin.ts'
import { sandbox } from './sandbox/vitePlugin.ts'

/** The layout is drawn 750 units wide; 1rem is 100 of them (see styles/global.css). */
const rpxToRem: PostcssPlugin = {
  postcssPlugin: 'rpx-to-rem',
  Declaration(declaration) {
    if (declaration.value.includes('rpx')) {
      declaration.value = declaration.value.replace(/(-?\d*\.?\d+)rpx\b/g, (_, units) => `${+units / 100}rem`)
    }
  },
}

// Known from the start, so that the dev server never reloads a page halfway through a form to add one.
const vant = fileURLToPath(new URL('node_modules/vant/es', import.meta.url))
const vantStyles = readdirSync(vant)
  .filter(name => existsSync(`${vant}/${name}/style/index.mjs`))
  .map(name => `vant/es/${name}/style/index`)

const port = Number(process.env.PORT) || 5173

export default defineConfig({
  plugins: [
    vue(),
    Components({ dirs: [], dts: false, resolvers: [VantResolver()] }),
    graphSearch(),
    sandbox(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  css: { postcss: { plugins: [rpxToRem] } },
  server: { port, strictPort: true, host: true },
  preview: { port, strictPort: true, host: true },
  optimizeDeps: {
    entries: ['index.html', '{src,graph-search}/**/*.{ts,vue}', '!**/*.test.ts', '!**/vitePlugin.ts'],
    include: ['vant/es', ...vantStyles],
  },
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 1200,
    // Most licences ask that they go along with what they are for.
    license: { fileName: 'licenses.md' },
    rolldownOptions: {
      // Which plugin takes how long is no news to who starts the app.
      checks: { bundlerTimings: false },
      // Without this the index files of src/common would bring every page the operations of all others.
      treeshake: { moduleSideEffects: [{ test: /\/src\/common\//, sideEffects: false }] },
      output: {
        codeSplitting: {
          // By itself the bundler gives every module that several pages share a file of its own.
          groups: [
            { name: 'start', tags: ['$initial'], priority: 1 },
            { name: 'widgets', test: /\/node_modules\/vant\//, minShareCount: 4 },
            // Nearly every page needs them, and so does the first.
            { name: 'common', test: /\/src\/(common\/(text|image)|components\/form\/useTask)/ },
          ],
        },
      },
    },
  },
  test: {
    environment: 'happy-dom',
    // A third of the time that processes of their own take.
    pool: 'vmThreads',
    // A single one would run all files in one world.
    maxWorkers: Math.max(2, availableParallelism() - 1),
    // `npm test` checks types and lint meanwhile, on few cores perhaps.
    testTimeout: 30_000,
    expect: { poll: { timeout: 20_000 } },
    // What a test puts in place of a global or a method ends with it.
    unstubGlobals: true,
    restoreMocks: true,
    setupFiles: ['src/common/testSetup.ts'],
    include: ['{src,sandbox,graph-search,scripts}/**/*.test.ts'],
    server: { deps: { inline: ['vant'] } },
  },
})
