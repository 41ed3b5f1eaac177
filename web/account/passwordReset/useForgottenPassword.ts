import { useRouter } from 'vue-router'
import { environment, host, openLink } from '@web/services'

/** Leads a signed-in user to a new password: in the web app where there is one, else in this window. */
export function useForgottenPassword(): () => void {
  const router = useRouter()
  const { webAddress } = environment.configuration
  return () => {
    if (webAddress && host.kind === 'desktop') openLink(`${webAddress}/forgetpassword`)
    else void router.push({ name: 'forget' })
  }
}
