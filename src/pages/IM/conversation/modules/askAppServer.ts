import { fetchText } from '@/platform/fetchText'
import { Config } from '@/vesk/config'

/** How long an answer may take. */
const timeout = 20_000

/** The server that keeps announcements and favourites is not the app's backend, and must not see its token. */
export async function askAppServer<T>(path: string, sent: object) {
  const { status, text } = await fetchText(
    Config.APP_SERVER + path,
    { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(sent) },
    timeout,
  )
  if (status !== 200) throw new Error(`${path} answered ${status}`)
  const answer = JSON.parse(text) as T & { code?: number }
  if (answer.code) throw new Error(`${path} was refused: ${answer.code}`)
  return answer
}

/** Changes something there. Only the code 0 says that it is stored. */
export async function tellAppServer(path: string, sent: object) {
  const { code } = await askAppServer(path, sent)
  if (code !== 0) throw new Error(`${path} doesn't say what has become of it`)
}
