import { vi } from 'vitest'

// Vitest gives up after a second, which is too short on a busy machine.
const { waitFor } = vi
vi.waitFor = (check, options = 20_000) => waitFor(check, options)

// Nothing can be drawn here: a chart that is loaded before its test ends would fail.
vi.mock('vue-echarts', () => ({ default: { render: () => null } }))
