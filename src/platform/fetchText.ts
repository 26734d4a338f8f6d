/** Sends a request and reads its answer as text. Rejects with a `TimeoutError` when that takes too long. */
export async function fetchText(url: string, request: RequestInit, timeout: number) {
  // The phone's own HTTP client, which stands in for fetch there, takes no signal.
  const signal = AbortSignal.timeout(timeout)
  const expired = new Promise<never>((_, reject) =>
    signal.addEventListener('abort', () => reject(new DOMException('No answer in time', 'TimeoutError'))),
  )
  const receive = async () => {
    const response = await fetch(url, { ...request, signal })
    return { status: response.status, text: await response.text() }
  }
  return Promise.race([receive(), expired])
}
