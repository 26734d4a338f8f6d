/*
 * Checks how many servers and how many logged complaints a configured JSON text yields.
 */
import { expect, it, vi } from 'vitest'
import { readIceServers } from './config'

// The last text parses, but it is no array, so it counts as unreadable.
it.each([
  ['[{"uri":"turn:a:3478","userName":"u","password":"p"}]', 1, 0],
  ['[]', 0, 0],
  ['[{uri: "turn:a"}]', 0, 1],
  ['{"uri":"turn:a"}', 0, 1],
])('of %s reads %i servers, with %i complaints', (json, servers, complaints) => {
  const complain = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(readIceServers(json)).toHaveLength(servers)
  expect(complain).toHaveBeenCalledTimes(complaints)
})
