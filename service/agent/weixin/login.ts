/** Binding the agent to WeChat. Only a test can play the other side. */
import type { Backend } from '../../backend'
import { randomText } from '../../random'
import { readDocument, writeDocument } from '../../storage/documents'

export interface WeixinLogin {
  key: string
  status: 'pending' | 'scanned' | 'need_verifycode' | 'confirmed' | 'expired' | 'failed'
  qrcode: string
  expiresAt: number
  /** The number that the phone shows. */
  code?: string
  wrongCodes: number
  /** Why the QR code was replaced, until the client has been told. */
  replaced?: 'expired' | 'blocked'
}

interface WeixinState {
  boundAt?: number
  login?: WeixinLogin
}

const QRCODE_SECONDS = 120

export const weixinOf = (backend: Backend, account: number): WeixinState =>
  readDocument<WeixinState>(backend, account, 'agent-weixin')?.value ?? {}

export const saveWeixin = (backend: Backend, account: number, state: WeixinState): void =>
  writeDocument(backend, account, 'agent-weixin', state)

export const newLogin = (backend: Backend, key = randomText(backend, 12)): WeixinLogin => ({
  key,
  status: 'pending',
  qrcode: `https://weixin.example/login/${randomText(backend, 12)}`,
  expiresAt: backend.now() + QRCODE_SECONDS,
  wrongCodes: 0,
})
