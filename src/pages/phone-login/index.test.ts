import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, onTestFinished } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { settings } from '@/settings'
import phoneLogin from './index.vue'

enableAutoUnmount(afterEach)

it.each([
  [
    'the phone’s own number, where the deployment can',
    'app',
    ['本机号码一键登录', '账号密码登录', '验证码登录'],
  ],
  ['a password otherwise', '', ['登录', '验证码登录']],
])('signs in by %s', async (_, appId, offered) => {
  const { oneClickAppId } = settings
  onTestFinished(() => void (settings.oneClickAppId = oneClickAppId))
  settings.oneClickAppId = appId
  startTestBackend({})
  const { view } = await openTestPage(phoneLogin, '/pages/phone-login/index')
  const buttons = view.findAll('button').map(button => button.text())
  expect(buttons.filter(text => text.endsWith('登录'))).toEqual(offered)
})
