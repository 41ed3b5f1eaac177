import { defineStore } from 'pinia'
import { asOneOf, storedValue } from '../pageStorage'

/** "-1" until it was first shown. Then a dialog is open at "1", and a tip at "1" is gone for good. */
type Flag = '-1' | '0' | '1'

const NAMES = ['memoHelpTip', 'memoHelpDialog', 'heatgridHelpDialog'] as const
type Flags = Record<(typeof NAMES)[number], Flag>

const stored = (name: string) => storedValue(name, asOneOf<Flag>('-1', '0', '1'))

/** Which tips and helps for newcomers the user has seen. */
export const useOnboardingStore = defineStore('onboarding', {
  state: () => Object.fromEntries(NAMES.map((name) => [name, stored(name).read()])) as Flags,
  actions: {
    keep(flags: Partial<Flags>) {
      this.$patch(flags)
      for (const [name, flag] of Object.entries(flags)) stored(name).write(flag)
    },
    setMemoHelpTip(flag: Flag) {
      if (this.memoHelpTip !== '1') this.keep({ memoHelpTip: flag, memoHelpDialog: flag })
    },
    setHeatgridHelpDialog(flag: Flag) {
      this.keep({ heatgridHelpDialog: flag })
    },
  },
})
