/*
 * Holds the state of a feedback ticket and sends it. Type, text and the choice about logs are kept
 * in storage, while `loading` and `isSuccess` are shared by all forms of the module, so that a
 * reopened form sees a ticket still under way. `createIssue` guards against double sending and
 * hands over to `send`, which gathers logs, device and files in that order before the request.
 * Draft and attachments are cleared only after the service has accepted the ticket.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { FEEDBACK_TYPES, type FeedbackType } from '@common/service/support'
import { snackbarService } from '@web/kit'
import { environment, hasNativeBridge, host, postToPhoneApp, useQuery } from '@web/services'
import { translate } from '@web/shell/i18n'
import { asFlag, asOneOf, useRootStore } from '@web/store'
import { readHostLogs, readWebLog, useInjectedLog } from '../attachments/logs'
import { useAttachments } from '../attachments/useAttachments'
import { kefuClient } from '../kefuClient'
import { choiceKey, discardDraft, useDraft, useKept } from '../useDraft'
import { getFeedbackPlatform, readDevice, remindOfUpgrade } from './device'

export const LEAST_CHARACTERS = 5
export const MOST_CHARACTERS = 1000

/** A form that was closed while it is sent, and opened again, shows how that ends. */
const loading = ref(false)
const isSuccess = ref(false)
/**
 * Counts the live scopes, so that `createIssue` can tell whether a form is left to show the
 * result.
 */
let openForms = 0

export function useFeedbackForm() {
  openForms++
  onScopeDispose(() => openForms--)
  // An earlier success is forgotten, unless a ticket is still being sent, whose end this form is
  // to show.
  if (!loading.value) isSuccess.value = false
  const { query } = useQuery()
  const attachments = useAttachments('feedback')
  const feedbackType = useKept(choiceKey('feedback', 'type'), asOneOf('none', ...FEEDBACK_TYPES))
  const feedbackContent = useDraft('feedback')
  const uploadedLog = useKept(choiceKey('feedback', 'logs'), asFlag(true))
  // Five spaces are long enough but fail on `trim`; two spaces, "a" and two more spaces pass,
  // since the length counts untrimmed.
  const isTooShort = computed(
    () => feedbackContent.value.length < LEAST_CHARACTERS || !feedbackContent.value.trim(),
  )
  const disabled = computed(() => isTooShort.value || feedbackType.value === 'none')

  // The desktop client reads its logs when the ticket is sent. Elsewhere a bug report shows its log beforehand.
  let preparingLog: Promise<void> | undefined
  async function prepareBugTraceLog() {
    const isPhoneApp = hasNativeBridge() && getFeedbackPlatform(environment.userAgent) !== 'web'
    if (isPhoneApp) postToPhoneApp('traceLog')
    else attachments.setLogs(await readWebLog())
  }
  watch(
    feedbackType,
    (type) => {
      // `??=` keeps the first promise, so switching to "bug" again reads no second log. The watch
      // is immediate because the kept type may already be "bug".
      if (type === 'bug' && host.kind !== 'desktop') preparingLog ??= prepareBugTraceLog()
    },
    { immediate: true },
  )
  useInjectedLog((log) => attachments.setLogs([log]))

  async function send(feedback_type: FeedbackType) {
    // Text and log choice are taken before the first await, so later edits do not alter this
    // ticket.
    const content = feedbackContent.value
    const withLogs = uploadedLog.value
    await preparingLog
    // Logs must be set before `finish`, which gives the files for the request.
    if (withLogs && host.kind === 'desktop') attachments.setLogs(await readHostLogs())
    const device = await readDevice(query.value.app_version)
    const files = await attachments.finish({ withLogs })
    return { device, outcome: await kefuClient.createFeedback({ feedback_type, content, files, ...device }) }
  }

  async function createIssue() {
    const feedback_type = feedbackType.value
    if (feedback_type === 'none' || disabled.value || loading.value) return
    loading.value = true
    const { device, outcome } = await send(feedback_type).finally(() => (loading.value = false))
    if (outcome.kind !== 'done')
      return void snackbarService.error(
        outcome.kind === 'refused' ? outcome.message : translate('support.sendFailed'),
      )
    isSuccess.value = true
    // With no form left, nobody would see `isSuccess`.
    if (openForms === 0) snackbarService.success(translate('components.sheet.feedback.success.title'))
    attachments.clearAfterSending()
    discardDraft('feedback')
    void useRootStore().loadNotificationUnreadPreview()
    if (feedback_type === 'bug') await remindOfUpgrade(device)
  }

  return {
    attachments,
    feedbackType,
    feedbackContent,
    uploadedLog,
    loading,
    isSuccess,
    isTooShort,
    disabled,
    createIssue,
  }
}
