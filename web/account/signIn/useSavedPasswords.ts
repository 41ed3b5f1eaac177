import { type Ref, shallowRef, watch } from 'vue'
import { loadCredentialAccounts, readSavedPassword } from '../keychain'

/** Lets the sign-in form use the keychain: it suggests the saved accounts, and fills in their passwords. */
export function useSavedPasswords(email: Ref<string>, password: Ref<string>) {
  const savedAccounts = shallowRef<readonly string[]>([])
  // All of them: the field narrows its suggestions by itself.
  void loadCredentialAccounts('').then((names) => (savedAccounts.value = names))

  /** The host asks for Touch ID once, however often this is called meanwhile. */
  async function fillPassword() {
    const account = email.value
    const saved = await readSavedPassword(account)
    if (saved && account === email.value && !password.value) password.value = saved
  }

  watch(email, (account, before) => {
    // A suggestion arrives whole; a name that is typed to its end was not chosen.
    const isChosen = savedAccounts.value.includes(account) && account.slice(0, -1) !== before
    if (!isChosen) return
    password.value = ''
    void fillPassword()
  })

  return { savedAccounts, fillPassword }
}
