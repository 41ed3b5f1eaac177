import { defineStore } from 'pinia'
import { translate } from '@web/shell/i18n'
import { asNumber, asTexts, storedValue } from '@web/store'

/** The states of the guide. */
export const Help = { neverOpened: -1, open: 0, closed: 1 }

const questions = storedValue('questionList', asTexts())
const help = storedValue('showHelp', asNumber(Help.neverOpened))

export const useRarodeStore = defineStore('rarode', {
  state: () => ({
    /** Newest first. */
    questionList: questions.read(),
    /** A guide that was left open stays closed after a restart. */
    showHelp: help.read() || Help.neverOpened,
    /** What stands in the box, until it is asked. */
    question: '',
  }),
  getters: {
    guideTips: () => ['1', '2', '3'].map((tip) => translate(`page.rarode.guideTips.${tip}`)),
  },
  actions: {
    setQuestionList(list: string[]) {
      this.questionList = list
      questions.write(list)
    },
    addQuestion(question: string) {
      this.setQuestionList([...new Set([question, ...this.questionList])])
    },
    clearQuestionList() {
      this.setQuestionList([])
    },
    /** How to ask well. */
    getRandomGuideTip(): string {
      return this.guideTips[Math.floor(Math.random() * this.guideTips.length)]!
    },
    updateHelp(state: number) {
      this.showHelp = state
      help.write(state)
    },
  },
})
