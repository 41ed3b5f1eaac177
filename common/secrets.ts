const mask = (text: string) =>
  text.replace(/\bBearer\s+[\w.|~+/=-]+/gi, 'Bearer ***').replace(
    // A quoted value ends at a quote like its first: JSON inside JSON has backslashes before both.
    /((?:token|password|passcode|secret|authorization|signature)\\*["']?\s*[:=]\s*)(?:(\\*)(["'])(?:\2\3|.*?[^\\]\2\3|.*$)|[^\s"'&,;)}\]]+)/gim,
    '$1***',
  )

/** A visible sign as addresses and JSON write it. */
const ENCODED_SIGN = /(?:%|(?<!\\)\\+u00)([2-7][0-9a-f])/gi
/** An address may hold another one, which holds another one. */
const MOST_LAYERS = 5

/** A word that hides a secret comes back as it reads, without the secret; any other as it is written. */
function maskEncoded(word: string): string {
  let read = word
  let hidesSecret = false
  for (let layer = 0; layer < MOST_LAYERS; layer++) {
    const next = read.replace(ENCODED_SIGN, (_, code: string) => String.fromCharCode(parseInt(code, 16)))
    if (next === read) break
    read = mask(next)
    hidesSecret ||= read !== next
  }
  return hidesSecret ? read : word
}

/** Hides secrets in a finished line. Every line of every log passes here: users attach logs to their feedback. */
export const maskSecrets = (line: string): string => mask(line).replace(/\S+/g, maskEncoded)
