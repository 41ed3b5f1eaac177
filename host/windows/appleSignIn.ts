import type { HostPushes } from '@common/host/messages'
import type { Desktop } from '../platform/desktop'

const SIZE = { width: 400, height: 600 }

type Tell = <Channel extends keyof HostPushes>(channel: Channel, message: HostPushes[Channel]) => void

/**
 * Signs in on pages of others, in a window without any road to the host. The service ends the sign-in on
 * a page of its own, whose first "pre" holds the session: only that page is read.
 */
export function openAppleSignIn(desktop: Desktop, address: string, serviceAddress: string, tell: Tell): void {
  const window = desktop.createWindow({
    role: null,
    title: '',
    bounds: SIZE,
    minimumSize: SIZE,
    background: '#ffffff',
    isOnTop: true,
  })
  window.on('ready', () => window.show())
  window.on('close-request', () => window.destroy())
  window.on('closed', () => tell('close-new-window', undefined))
  window.on('page-loaded', async ({ address: loaded }) => {
    if (loaded !== `${serviceAddress}/apple_account/login_by_identity_token_web`) return
    const data = await window.readText('pre')
    if (data !== null) tell('apple-account-login-by-identity-token-web', { data })
    window.destroy()
  })
  window.load(address)
}
