import { defineStore } from 'pinia'
import { asOneOf, storedValue } from '../pageStorage'

/** "-1" until it was first shown. Then a dialog is open at "1", and a tip at "1" is gone for good. */
type Flag = '-1' | '0' | '1'

const NAMES = [
  'memoHelpTip',
  'memoHelpDialog',
  'tagHelpTip',
  'tagHelpDialog',
  'dailyReviewHelpTip',
  'dailyReviewHelpDialog',
  'heatgridHelpDialog',
  'tagRecommentDialog',
] as const
type Flags = Record<(typeof NAMES)[number], Flag>

const stored = (name: string) => storedValue(name, asOneOf<Flag>('-1', '0', '1'))

/** Who has closed a help has no need of its tip. */
const tipAfter = (dialog: Flag): Flag => (dialog === '0' ? '1' : '0')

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
    setTagHelpTip(flag: Flag) {
      if (this.tagHelpTip !== '1') this.keep({ tagHelpTip: flag, tagHelpDialog: flag })
    },
    setDailyReviewHelpTip(flag: Flag) {
      this.keep({ dailyReviewHelpTip: flag })
    },
    setMemoHelpDialog(flag: Flag) {
      this.keep({ memoHelpDialog: flag, memoHelpTip: tipAfter(flag) })
    },
    setTagHelpDialog(flag: Flag) {
      this.keep({ tagHelpDialog: flag, tagHelpTip: tipAfter(flag) })
    },
    setDailyReviewHelpDialog(flag: Flag) {
      this.keep({ dailyReviewHelpDialog: flag, dailyReviewHelpTip: tipAfter(flag) })
    },
    setHeatgridHelpDialog(flag: Flag) {
      this.keep({ heatgridHelpDialog: flag })
    },
    setTagRecommentDialog(flag: Flag) {
      this.keep({ tagRecommentDialog: flag })
    },
  },
})
