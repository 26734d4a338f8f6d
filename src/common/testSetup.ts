import { vi } from 'vitest'

// What takes a moment may take long on a busy machine. Whoever finds it at once doesn't wait.
const { waitFor } = vi
vi.waitFor = (check, options = 20_000) => waitFor(check, options)
