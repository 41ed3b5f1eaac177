import { messageBoxAlert, useSnackbar } from '@web/kit'
import { environment, type PageState } from '@web/services'
import { serviceEnvironment } from '@web/services/api/addresses'
import { useApiEnvStore, useAppStore, useNetworkDebugStore, useRootStore } from '@web/store'
import { handleAiDisabledApiError } from './ai'
import { noteEndedSession } from './endedSession'
import { pageLanguage } from './i18n'

/** Answers the services from the store, and shows what they have to say. */
export const createPageState = (): PageState => ({
  user: () => useRootStore().me,
  language: pageLanguage,
  updateUser: (changes) => useRootStore().setMe(changes),
  forgetUser: () => useRootStore().forgetMe(),
  endSession() {
    noteEndedSession()
    void useRootStore().removeMe({ keepsWork: true })
  },

  apiEnvironment: () => serviceEnvironment(environment.configuration, useApiEnvStore().env),
  setApiEnvironment: (wanted) => useApiEnvStore().updateApiEnv(wanted),
  isNetworkDebugOn: () => useNetworkDebugStore().enabled,
  preference: (name) => Reflect.get(useAppStore().$state, name),

  showNotice: ({ message, type, isClosable }) => useSnackbar().show({ message, type, closable: isClosable }),
  showAlert: ({ title, html, button }) =>
    void messageBoxAlert(html, { title, confirmButtonText: button, dangerouslyUseHTMLString: true }),
  showAiDisabled: () => void handleAiDisabledApiError('api'),
})
