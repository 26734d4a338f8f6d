import { patience } from '@/runtime/work'
import { settings } from '@/settings'

const { environments } = settings

export const requestConfig = {
  baseUrl: settings.baseUrl,
  /** Version of the backend contract that every request names; it does not follow the app's own version. */
  appVersion: '3.9.0',
  header: { 'Content-Type': 'application/json;charset=UTF-8' } as Record<string, string>,
  basicAuthorization: `Basic ${btoa(settings.oauthClient)}`,
  timeout: 60_000,
  loadingText: 'loading',
  /** Milliseconds before a waiting request shows the spinner. */
  loadingTime: patience,
}

interface ServerEnvironment {
  label: string
  value: string
  bgColor: string
  IM_SERVER_HOST?: string
}

function environment(
  label: string,
  bgColor: string,
  server: { baseUrl: string; imServerHost?: string },
): ServerEnvironment {
  return { label, value: server.baseUrl, bgColor, IM_SERVER_HOST: server.imServerHost }
}

/** The servers that the hidden chooser of the sign-in page offers. */
export const baseUrlList: ServerEnvironment[] = [
  environment('测试环境', '#9fe3c1', environments.test),
  environment('开发环境', '#4fe3c1', environments.development),
  environment('远程环境', '#1fe3c1', environments.remote),
  environment('预发布', '#f7dba5', environments.preRelease),
  environment('生产', '#ffffff', environments.production),
].filter(({ value }) => value)
