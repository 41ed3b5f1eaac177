/**
 * Keeps late answers of the service from undoing what the user has chosen since.
 *
 *     const isNewest = choices.save('language')        before a change is sent
 *     if (answer is there && isNewest()) …             once, with its answer
 *
 *     const isOutdated = choices.read()                before values are asked for
 *     if (!isOutdated('language')) …                   when they are there
 */
export function trackChoices<Name>() {
  let time = 0
  const choices = new Map<Name, { savedAt: number }>()
  return {
    save(name: Name) {
      const choice = { savedAt: Infinity }
      choices.set(name, choice)
      return () => {
        choice.savedAt = ++time
        return choices.get(name) === choice
      }
    },
    read() {
      const begunAt = ++time
      return (name: Name) => (choices.get(name)?.savedAt ?? 0) > begunAt
    },
  }
}
