/*
 * Runs the outside customer-service widget. The app shows this page in a frame of no origin, where the widget can't
 * reach the app's storage; opened in any other way the page does nothing. Its address brings the visitor in the query
 * and the widget's script behind "#".
 */
const { nickname = '', userId = '', phone = '', tenantName = '' } = Object.fromEntries(
  new URLSearchParams(location.search),
)
const notice = document.getElementById('notice')

/** The widget takes its commands from here: those given before its script has arrived wait in the queue. */
window.customerService = (...command) => window.customerService.queue.push(command)
window.customerService.queue = []

const openChat = () => {
  notice.remove()
  window.customerService('open')
}

window.customerService('ready', () =>
  window.customerService('config', {
    uid: userId,
    name: nickname,
    userName: nickname,
    mobile: phone,
    data: JSON.stringify([
      { key: 'real_name', value: nickname },
      { key: 'mobile_phone', value: phone, hidden: false },
      { key: 'tenantName', label: '企业', value: tenantName },
    ]),
    robotShuntSwitch: 1,
    welcomeTemplateId: 1024,
    success: openChat,
    // The chat opens all the same, with a visitor whom the staff don't know.
    error: openChat,
  }),
)

if (window.origin === 'null') {
  const script = document.createElement('script')
  script.async = true
  script.src = decodeURIComponent(location.hash.slice(1))
  script.onerror = () => (notice.textContent = '客服暂时无法连接，请稍后再试')
  document.head.append(script)
}
