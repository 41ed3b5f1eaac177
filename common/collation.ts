/**
 * Compares names as people of a language order them, by default those of the system. Making a collator takes longer than
 * sorting thousands of names with it, so each is made once, and only when two names are there to compare.
 */
export function collation(locale?: string, options?: Intl.CollatorOptions): (a: string, b: string) => number {
  let collator: Intl.Collator | undefined
  return (a, b) => (collator ??= new Intl.Collator(locale, options)).compare(a, b)
}
