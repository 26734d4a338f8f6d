import { settings } from '@/settings'
import { appVersion } from './device'

interface UpgradeCheck {
  /** `code` above 0: there is a newer version. */
  result: { code: number; version: string; url?: string }
}

const isNewer = (version: string, than: string) =>
  version.localeCompare(than, undefined, { numeric: true, sensitivity: 'base' }) > 0

/** Asks the configured address for the newest version; without one there never is a newer. */
export async function checkUpgrade(): Promise<UpgradeCheck> {
  if (!settings.upgradeUrl) return { result: { code: 0, version: appVersion } }
  const response = await fetch(settings.upgradeUrl, {
    cache: 'no-store',
    signal: AbortSignal.timeout(60_000),
  })
  if (!response.ok) throw new Error(`Upgrade check answered ${response.status}`)
  const { version, url } = (await response.json()) as { version: string; url?: string }
  return { result: { code: isNewer(version, appVersion) ? 1 : 0, version, url } }
}
