import { defineStore } from 'pinia'
import { asNumber, asTexts, storedValue } from '@web/store'

/** The states of the guide. */
export const Help = { neverOpened: -1, open: 0, closed: 1 }
const KEPT_QUESTIONS = 50

const questions = storedValue('questionList', asTexts())
const help = storedValue('showHelp', asNumber(Help.neverOpened))

export const useRarodeStore = defineStore('rarode', {
  state: () => ({
    /** Newest first. */
    questionList: questions.read(),
    /** A guide that was left open stays closed after a restart. */
    showHelp: help.read() || Help.neverOpened,
  }),
  actions: {
    setQuestionList(list: string[]) {
      this.questionList = list
      questions.write(list)
    },
    addQuestion(question: string) {
      this.setQuestionList([...new Set([question, ...this.questionList])].slice(0, KEPT_QUESTIONS))
    },
    clearQuestionList() {
      this.setQuestionList([])
    },
    updateHelp(state: number) {
      this.showHelp = state
      help.write(state)
    },
  },
})
