/*
 * Runs the chat console through Vite's module runner, which compiles its TypeScript and resolves
 * `@` to `src`.
 */
import { fileURLToPath } from 'node:url'
import { runnerImport } from 'vite'

const path = name => fileURLToPath(new URL(name, import.meta.url))

await runnerImport(path('chatConsole.ts'), {
  configFile: false,
  logLevel: 'error',
  resolve: { alias: { '@': path('../src') } },
})
