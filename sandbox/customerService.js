/* The chat widget of an outside customer service, as far as the app speaks with it. It knows a few answers. */
;(() => {
  // The first pattern that matches wins, so the order decides between topics: "发票密码" gets the
  // invoice answer, because that row stands above the one for passwords.
  const answers = [
    [/报修|故障|维修/, '设备故障时，在首页点“报修”，拍照并描述现象即可，附近的工程师会尽快响应。'],
    [/发票|开票/, '订单付款后，在维修单详情点“申请开票”，电子发票一般当天开出。'],
    [/密码/, '登录页点“忘记密码”，凭短信验证码即可重置。'],
    [/备件|采购/, '备件可以在维修单里申请，也可以由企业统一采购，下单后能查看物流。'],
    [/人工|客服/, '人工客服的服务时间是每天8:30至18:00，已为您留言，我们会尽快回电。'],
  ]
  const fallback = '已经记下您的问题，人工客服稍后会联系您。您也可以换个说法再问一次。'
  // Each of these meets a pattern above ("怎么报修？" by 报修, "转人工" by 人工), so a tap on one doesn't end
  // in the fallback.
  const suggestions = ['怎么报修？', '如何开发票？', '转人工']

  const style = `
    body { display: flex; flex-direction: column; height: 100vh; height: 100dvh; margin: 0; background: #f4f6fa;
      color: #182338; font: 15px/1.5 system-ui, 'PingFang SC', 'Noto Sans CJK SC', sans-serif }
    ol { flex: 1; display: flex; flex-direction: column; gap: 12px; overflow: auto; margin: 0; padding: 16px 12px; list-style: none }
    li { max-width: 78%; padding: 10px 14px; border-radius: 4px 14px 14px; background: #fff; overflow-wrap: anywhere }
    li.own { align-self: flex-end; border-radius: 14px 4px 14px 14px; background: #3a6efc; color: #fff }
    nav { display: flex; gap: 8px; overflow: auto; padding: 0 12px 10px }
    button { flex: none; min-height: 44px; padding: 0 14px; border: 0; border-radius: 22px; background: #fff; color: #3a6efc; font: inherit; font-size: 14px }
    form { display: flex; gap: 8px; padding: 8px 12px calc(8px + env(safe-area-inset-bottom)); background: #fff }
    input { flex: 1; min-width: 0; height: 44px; padding: 0 16px; border: 0; border-radius: 22px; background: #f4f6fa; font: inherit; outline: none }
    form button { background: #3a6efc; color: #fff }`

  // Filled by `config` and read once by `open` for the greeting, so a name has to be given before
  // the widget opens.
  let visitor = {}

  // Appends at once, so the order of calls is the order on the page. Text goes in through
  // `textContent`, which shows typed markup as plain characters.
  function element(tag, text = '', parent = document.body) {
    const created = document.createElement(tag)
    created.textContent = text
    parent.append(created)
    return created
  }

  function open() {
    element('style', style, document.head)
    const messages = element('ol')
    const questions = element('nav')
    const form = element('form')
    const input = element('input', '', form)
    input.placeholder = '请输入您的问题'
    element('button', '发送', form)

    function say(text, own = false) {
      const message = element('li', text, messages)
      if (own) message.className = 'own'
      message.scrollIntoView({ behavior: 'smooth' })
    }

    function ask(question) {
      say(question, true)
      const answer = answers.find(([topic]) => topic.test(question))?.[1] ?? fallback
      // The timer passes the answer alone, so `own` stays false and the bubble lands on the
      // visitor's opposite side.
      setTimeout(say, 500, answer)
    }

    for (const question of suggestions)
      element('button', question, questions).addEventListener('click', () => ask(question))
    form.addEventListener('submit', event => {
      // Without this the browser would submit the form and reload the page, and the conversation
      // would be gone.
      event.preventDefault()
      if (input.value.trim()) ask(input.value.trim())
      input.value = ''
    })
    say(`${visitor.name ? `${visitor.name}，` : ''}您好！我是智能客服，请问有什么可以帮您？`)
  }

  const commands = {
    ready: callback => callback(),
    // Takes the callback out and keeps the rest as the visitor, replacing all earlier details.
    config({ success, ...given }) {
      visitor = given
      success()
    },
    open,
  }

  // The queue has to be read before the function takes the place of the object that holds it. Its
  // entries, pairs of name and argument, are then replayed in order.
  const { queue } = window.customerService
  window.customerService = (name, argument) => commands[name](argument)
  for (const command of queue) window.customerService(...command)
})()
