/** Hides secrets in a finished line. Every line of every log passes here: users attach logs to their feedback. */
export function maskSecrets(line: string): string {
  return line.replace(/\bBearer\s+[\w.|~+/=-]+/gi, 'Bearer ***').replace(
    // A quoted value ends at a quote like its first: JSON inside JSON has backslashes before both.
    /((?:token|password|passcode|secret|authorization|signature)\\*["']?\s*[:=]\s*)(?:(\\*)(["'])(?:\2\3|.*?[^\\]\2\3|.*$)|[^\s"'&,;)}\]]+)/gim,
    '$1***',
  )
}
