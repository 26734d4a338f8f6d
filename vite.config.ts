import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import type { Plugin as PostcssPlugin } from 'postcss'
import Components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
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

const port = Number(process.env.PORT) || 5173

export default defineConfig(({ mode }) => ({
  plugins: [
    vue(),
    Components({ dirs: [], dts: false, resolvers: [VantResolver()] }),
    mode === 'sandbox' && sandbox(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  css: { postcss: { plugins: [rpxToRem] } },
  server: { port, strictPort: true, host: true },
  preview: { port, strictPort: true, host: true },
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 1200,
    rolldownOptions: {
      // Without this the index files of src/common would bring every page the operations of all others.
      treeshake: { moduleSideEffects: [{ test: /\/src\/common\//, sideEffects: false }] },
    },
  },
  test: {
    environment: 'happy-dom',
    include: ['src/**/*.test.ts', 'sandbox/**/*.test.ts'],
    server: { deps: { inline: ['vant'] } },
  },
}))
