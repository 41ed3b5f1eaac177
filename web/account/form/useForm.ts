import { onMounted, shallowReactive, watch } from 'vue'
import { useI18n } from 'vue-i18n'
import { useTimer } from '@web/services'

/** After that long the user hears that the answer still has to come. */
const SLOW_AFTER_MS = 4000

/** What `AccountForm` draws of a form. */
export interface FormState {
  isSending: boolean
  isSlow: boolean
  /** What is wrong, and the name of the field that caused it; null for a missing connection, say. */
  problem: { field: string | null; message: string } | null
  /** Learns which element it is. */
  attach(element: HTMLFormElement | null): void
  /** The user changes a field: what was wrong with it may be right now. */
  onInput(event: Event): void
}

/**
 * A form that is sent once at a time, and says what is wrong beside the field that caused it. Its fields are
 * known by their names, and read when it is sent: a browser may have filled them in without telling.
 */
export function useForm<Field extends string>() {
  let element: HTMLFormElement | null = null
  const state = shallowReactive<FormState>({
    isSending: false,
    isSlow: false,
    problem: null,
    attach: (drawn) => void (element = drawn),
    onInput({ target }) {
      if (state.problem && (target as HTMLInputElement).name === state.problem.field) state.problem = null
    },
  })
  // What was said stays in the language in which it was said.
  watch(useI18n().locale, () => (state.problem = null))
  const slowTimer = useTimer()
  onMounted(() => element?.querySelector('input')?.focus())

  return {
    state,

    valueOf: (field: Field): string => String(new FormData(element ?? undefined).get(field) ?? ''),

    problemOf: (field: Field): string | undefined =>
      state.problem?.field === field ? state.problem.message : undefined,

    complain(field: Field | null, message: string) {
      state.problem = { field, message }
      const input = field && element?.elements.namedItem(field)
      if (!(input instanceof HTMLInputElement)) return
      input.focus()
      // Nobody mends what they can't see.
      if (input.type === 'password') input.select()
    },

    /** Runs the steps of sending, unless they are running already. */
    async send(steps: () => Promise<void>) {
      if (state.isSending) return
      state.problem = null
      state.isSending = true
      slowTimer.start(() => (state.isSlow = true), SLOW_AFTER_MS)
      try {
        await steps()
      } finally {
        slowTimer.stop()
        state.isSending = state.isSlow = false
      }
    },
  }
}
