import { ref, type Ref, watch } from 'vue'
import { pageStorage } from '@web/store'

/** A switch that outlasts a restart: "1" while it is on, and nothing while it is off. */
export function useStoredSwitch(key: string): Ref<boolean> {
  const isOn = ref(pageStorage.get(key) === '1')
  watch(isOn, () => pageStorage.set(key, isOn.value ? '1' : null), { flush: 'sync' })
  return isOn
}
