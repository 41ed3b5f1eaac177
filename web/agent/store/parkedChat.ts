import { defineStore } from 'pinia'

/** The conversation of the older chat, parked while one of its views hands it to the next. */
export const useChatStore = defineStore('chat', {
  state: () => ({ messageList: [] as object[], currentChat: null as object | null }),
  actions: {
    setMessageList(messages: object[]) {
      this.messageList = messages
    },
    setCurrentChat(chat: object | null) {
      this.currentChat = chat
    },
  },
})
