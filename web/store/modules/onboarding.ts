import { defineStore } from 'pinia'
import { trackFeature } from '@web/services/analytics/trackFeature'
import { asOneOf, storedValue } from '../pageStorage'

/** "-1" until it was first shown. Then a dialog is open at "1", and a tip at "1" is gone for good. */
type Flag = '-1' | '0' | '1'

const NAMES = [
  'memoHelpTip',
  'tagHelpTip',
  'dailyReviewHelpTip',
  'memoHelpDialog',
  'tagHelpDialog',
  'dailyReviewHelpDialog',
  'heatgridHelpDialog',
  'tagRecommentDialog',
] as const
type Flags = Record<(typeof NAMES)[number], Flag>

const stored = (name: string) => storedValue(name, asOneOf<Flag>('-1', '0', '1'))
/** Whoever has closed the help needs no tip that leads to it. */
const tipAfter = (dialog: Flag): Flag => (dialog === '0' ? '1' : '0')

/**
 * Which tips and helps for newcomers the user has seen. The heat grid's help is drawn so far; a view that brings another
 * one reads its flags here.
 */
export const useOnboardingStore = defineStore('onboarding', {
  state: () => Object.fromEntries(NAMES.map((name) => [name, stored(name).read()])) as Flags,
  actions: {
    keep(flags: Partial<Flags>) {
      this.$patch(flags)
      for (const [name, flag] of Object.entries(flags)) stored(name).write(flag)
    },
    setMemoHelpTip(flag: Flag) {
      if (this.memoHelpTip === '1') return
      this.keep({ memoHelpTip: flag, memoHelpDialog: flag })
      trackFeature('写卡片_提示Banner', '展示')
    },
    setTagHelpTip(flag: Flag) {
      if (this.tagHelpTip !== '1') this.keep({ tagHelpTip: flag, tagHelpDialog: flag })
    },
    setDailyReviewHelpTip(flag: Flag) {
      trackFeature('回顾_提示Banner', '展示')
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
