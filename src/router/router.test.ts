import { beforeEach, describe, expect, it } from 'vitest'
import { navigateTo, reLaunch, startPages, topPage } from '@/runtime'
import { navigateHelper, pageTable, tabPages } from '.'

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
    navigateTo(`${navigateHelper.patrolDetail}?reason=https://a.test/#/b&rate=100%`)
    expect(topPage.value!.query).toEqual({ reason: 'https://a.test/#/b', rate: '100%' })
  })
})
