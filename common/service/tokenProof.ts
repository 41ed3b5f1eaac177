/**
 * How the local service shows a client that it is no stranger who took its port: it knows the digest of the client's
 * token. What either side says proves that alone, and is worth nothing to whoever hears it. The answer names the
 * address, so a stranger can't have the true service answer at another one.
 *
 * A page in which nobody is signed in has no token, but soon a password. So as it begins it asks, without a question,
 * for a pass: a token that opens nothing, and that this service alone knows again. The page keeps it for itself. A
 * service that was set up anew locks nobody out: a page that is loaded anew gets a new pass.
 */
import { hmac } from '@noble/hashes/hmac.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

export const TOKEN_PROOF_PATH = '/api/v2/auth/proof'

/** As the service stores it, in the letters of base64url. */
export const digestOfToken = (token: string): string =>
  btoa(String.fromCharCode(...sha256(utf8ToBytes(token))))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/={1,2}$/, '')

const sign = (digest: string, text: string) =>
  bytesToHex(hmac(sha256, utf8ToBytes(digest), utf8ToBytes(text)))

/** A pass names itself in the question, as the service keeps no list of them. */
export const nameOfPass = (pass: string): string => pass.split('.', 1)[0]!

/** Says which token is meant. */
export const proofQuestion = (digest: string, challenge: string): string =>
  sign(digest, `client ${challenge}`)

export const proofAnswer = (digest: string, challenge: string, origin: string): string =>
  sign(digest, `service ${origin} ${challenge}`)
