import { isAsciiWord } from '@web/services/text'

export interface Registration {
  email: string
  verify_code: string
  nickname: string
  password: string
  password_again: string
  /** Empty until the terms are accepted. */
  agree: string
}

type Problem = { field: keyof Registration; text: string }

/** The first thing that is missing or wrong, with the name of its text, or null. */
export function checkRegistration(form: Registration, needsCode: boolean): Problem | null {
  const checks: [isWrong: boolean, field: keyof Registration, text: string][] = [
    [form.password !== form.password_again, 'password_again', 'password_not_same'],
    [!form.email, 'email', 'email_needed'],
    [!form.nickname, 'nickname', 'nickname_needed'],
    [!form.password, 'password', 'password_needed'],
    [!isAsciiWord(form.password), 'password', 'password_format'],
    [needsCode && !form.verify_code, 'verify_code', 'verify_code_needed'],
    [!form.agree, 'agree', 'terms_need_agree'],
  ]
  const wrong = checks.find(([isWrong]) => isWrong)
  return wrong ? { field: wrong[1], text: wrong[2] } : null
}
