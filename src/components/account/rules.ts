/** Says what is wrong with the text of a field, or nothing. */
export type Rule = (text: string) => string | undefined

export const required =
  (message: string): Rule =>
  text =>
    text.trim() ? undefined : message

export const isPhone = (text: string) => /^1[345789]\d{9}$/.test(text)

export const phoneRule: Rule = text => {
  if (!text) return '请输入手机号'
  return isPhone(text) ? undefined : '请输入正确的手机号'
}

/** A code is text: its first digit may be 0. */
export const codeRule: Rule = text => {
  if (!text) return '请输入验证码'
  return /^\d{6}$/.test(text) ? undefined : '验证码长度为六位'
}

/** 8 to 20 characters with a small and a capital letter, a digit, and something that is neither. */
export const isPassword = (text: string) =>
  /^(?=.*[a-z])(?=.*[A-Z])(?=.*\d)(?=.*[^A-Za-z\d]).{8,20}$/s.test(text)
