import { ref } from 'vue'
import { useI18n } from 'vue-i18n'
import { dialogService, snackbarService } from '@web/kit'
import type { OnProgress } from './memoWork'

/**
 * The steps of a repair tool, of which one runs at a time. `texts` is the key of the tool's texts; a step "scan" has
 * "scanProgress" and "scanFailed" among them.
 */
export function useToolSteps<Step extends string>(texts: string) {
  const { t } = useI18n()
  const say = (key: string, values = {}) => t(`${texts}.${key}`, values)
  const step = ref<Step | null>(null)
  const progressText = ref('')

  async function run(name: Step, work: (onProgress: OnProgress) => Promise<void>) {
    step.value = name
    try {
      await work((progress) => (progressText.value = say(`${name}Progress`, progress)))
    } catch (error) {
      console.error(`The ${name} failed:`, error)
      snackbarService.error(say(`${name}Failed`))
    } finally {
      step.value = null
      progressText.value = ''
    }
  }

  /** False too when another step has begun while the user was asked. */
  const confirm = async (key: string, count: number) =>
    (await dialogService.confirm(say(key, { count }))) && !step.value

  return { say, step, progressText, run, confirm }
}
