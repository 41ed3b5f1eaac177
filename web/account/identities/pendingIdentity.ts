import { defineStore } from 'pinia'
import { type LoginPayload, textIn } from './loginPayload'

export type Provider = 'wechat' | 'apple' | 'huawei'

const BINDING_LASTS_MS = 10 * 60 * 1000

/**
 * Somebody whom another company knows and the service does not, until they have bound an account or made one. There
 * is one at a time, and it lives in memory alone.
 */
export const usePendingIdentityStore = defineStore('wxLogin', {
  state: () => ({
    provider: null as Provider | null,
    account: {} as Record<string, unknown>,
    bindingToken: '',
    bindingTokenExpiresAt: 0,
    phoneRegisterToken: '',
    verifiedPhone: '',
  }),
  actions: {
    hold(provider: Provider, { account, bindingToken, phoneRegisterToken, phone }: LoginPayload) {
      const bindingTokenExpiresAt = Date.now() + BINDING_LASTS_MS
      this.$reset()
      Object.assign(this, {
        provider,
        account,
        bindingToken,
        bindingTokenExpiresAt,
        phoneRegisterToken,
        verifiedPhone: phone,
      })
    },

    /** For a request; empty once the token's time is over. */
    liveToken(): { binding_token?: string } {
      return this.bindingToken && Date.now() < this.bindingTokenExpiresAt
        ? { binding_token: this.bindingToken }
        : {}
    },

    /** What a request that is there to bind says of the identity. */
    identityFields() {
      const of = (provider: Provider, ...names: string[]) =>
        provider === this.provider ? textIn(this.account, ...names) : ''
      return {
        ...this.liveToken(),
        wechat_union_id: of('wechat', 'union_id'),
        wechat_oa_open_id: of('wechat', 'oa_open_id'),
        apple_sub: of('apple', 'sub'),
        huawei_union_id: of('huawei', 'union_id', 'huawei_union_id'),
        huawei_open_id: of('huawei', 'open_id', 'huawei_open_id'),
      }
    },
  },
})
