import { useDialog } from '@web/kit'
import { translate } from '@web/shell/i18n'

const say = (key: string) => translate(`pages.Account.password_dialog.${key}`)

/** A new password signs the other devices out. True when the user still wants it. */
export const confirmNewPassword = (): Promise<boolean> =>
  useDialog().confirm({
    type: 'warning',
    title: say('confirm_title'),
    content: say('confirm_content'),
    confirmButtonText: say('confirm_button'),
    cancelButtonText: say('cancel_button'),
  })
