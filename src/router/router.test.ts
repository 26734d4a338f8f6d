import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it } from 'vitest'
import { storage } from '@/platform/storage'
import { getPages, navigateTo, reLaunch, startPages, topPage } from '@/runtime'
import { useLoginStore, type Role } from '@/store/modules/loginStore'
import { guard, navigateHelper, pageTable, tabPages } from '.'

beforeEach(() => {
  storage.clear()
  setActivePinia(createPinia())
})

describe('the query of a page', () => {
  beforeEach(() => {
    startPages({ pages: pageTable, tabPages, guard: () => undefined })
    reLaunch(navigateHelper.setting)
  })

  it('looks as it always has', () => {
    const path = navigateHelper.patrolDetail
    expect(navigateHelper.router(path, { id: 5, type: '' })).toBe(`${path}?id=5&type=`)
    expect(navigateHelper.router(path, { deep: true, plan: null, url: 'https://a.test/b?c=d' })).toBe(
      `${path}?deep=true&plan=null&url=https://a.test/b?c=d`,
    )
    expect(navigateHelper.router(path, {})).toBe(path)
    expect(navigateHelper.router('', { id: 5 })).toBe('')
  })

  it.each(['油温 & 油压 100%', '&assetId=9', 'https://a.test/#/b?c=d&e=%20', '{"a":"50%25"}'])(
    'arrives unharmed: %s',
    reason => {
      navigateTo(navigateHelper.router(navigateHelper.patrolDetail, { reason, assetId: 5 }))
      expect(topPage.value!.query).toEqual({ reason, assetId: '5' })
    },
  )

  it('may come ready-made from a notification', () => {
    navigateTo('/pages/hypermarket/web-view?url=https://a.test/#/b&rate=100%')
    expect(topPage.value!.query).toEqual({ url: 'https://a.test/#/b', rate: '100%' })
  })
})

function start(role: Role, stored: Record<string, unknown> = {}, tenantId?: number) {
  const login = useLoginStore()
  login.setAppLoginType(role)
  login.setLoginInfo({ userInfo: { tenantId } })
  startPages({ pages: pageTable, tabPages, guard })
  for (const [key, value] of Object.entries(stored)) storage.set(key, value)
}

describe('the guard', () => {
  const summary = '/pages/statistics/summary'
  const token = { accessToken: 't' }
  const tapped = { ...token, handleMsg: 1 }

  it.each<[string, Role, Record<string, unknown>, number | undefined, string, string]>([
    ['nobody to the sign-in page', 'companyUser', {}, undefined, 'login', navigateHelper.login],
    ['a company user home', 'companyUser', token, undefined, 'login', navigateHelper.home],
    ['a lightweight user home', 'privateUser', token, undefined, 'login', navigateHelper.quicklyHome],
    ['an operator home', 'admin', token, undefined, 'login', navigateHelper.adminHome],
    ['staff without a home to their first tab', 'companyUser', token, 73931, 'login', summary],
    ['an operator away from the company home', 'admin', token, undefined, 'home', navigateHelper.adminHome],
    ['a user who tapped a message', 'companyUser', tapped, undefined, 'login', navigateHelper.message],
    ['an operator who tapped a message', 'admin', tapped, undefined, 'login', navigateHelper.adminNewMessage],
  ])('sends %s', (_, role, stored, tenantId, target, page) => {
    start(role, stored, tenantId)
    reLaunch(navigateHelper[target as 'login' | 'home'])
    expect(getPages().map(({ path }) => path)).toEqual([page])
    expect(storage.get('handleMsg')).toBeUndefined()
  })

  it('opens a page once for a double tap, but again for another record', () => {
    start('companyUser', token)
    reLaunch(navigateHelper.home)
    for (const id of [1, 1, 2]) navigateTo(navigateHelper.router(navigateHelper.patrolDetail, { id }))
    expect(getPages().map(({ query }) => query.id)).toEqual([undefined, '1', '2'])
  })
})
