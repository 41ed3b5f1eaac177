import { type Ref, shallowRef } from 'vue'
import { loadCredentialAccounts, readSavedPassword } from '../keychain'

/** Lets the sign-in form use the keychain: it suggests the saved accounts, and fills in their passwords. */
export function useSavedPasswords(email: Ref<string>, password: Ref<string>) {
  const savedAccounts = shallowRef<readonly string[]>([])
  // All of them: the field narrows its suggestions by itself.
  void loadCredentialAccounts('').then((names) => (savedAccounts.value = names))

  let reading: { account: string; saved: Promise<string> } | null = null

  /** Touch ID is asked for once, however often this is called meanwhile. */
  async function fillPassword() {
    const account = email.value
    if (reading?.account !== account) reading = { account, saved: readSavedPassword(account) }
    const own = reading
    const saved = await own.saved
    if (reading === own) reading = null
    if (saved && account === email.value && !password.value) password.value = saved
  }

  /** A chosen suggestion replaces the field's text whole. A name that is typed or pasted was not chosen. */
  function onAccountInput(event: Event) {
    const { inputType } = event as InputEvent
    const account = (event.target as HTMLInputElement).value
    const isChosen = !inputType || inputType === 'insertReplacementText'
    if (!isChosen || !savedAccounts.value.includes(account)) return
    email.value = account
    password.value = ''
    void fillPassword()
  }

  return { savedAccounts, fillPassword, onAccountInput }
}
