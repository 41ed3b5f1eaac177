/**
 * Tells apart the encodings that people's spreadsheets write. Nearly any bytes are possible in all of them: only the
 * letters tell, by the language in which they are common.
 */

/** How many letters of a word with accents have one, and those letters, the most common first. */
const LANGUAGES: [encoding: string, share: number, letters: string][] = [
  ['windows-1252', 0.17, 'éèàçêâùîôûëïœ'],
  ['windows-1252', 0.15, 'äüöß'],
  ['windows-1252', 0.14, 'óíáéñúü'],
  ['windows-1252', 0.18, 'ãçáéóíêõâúàô'],
  ['windows-1252', 0.14, 'èàùòéì'],
  ['windows-1252', 0.18, 'äåöøæé'],
  ['windows-1252', 0.1, 'áíðéþóöúýæ'],
  ['windows-1250', 0.25, 'íáěéřčýžšůúňóťď'],
  ['windows-1250', 0.22, 'áíčéýžšúľťňôóäďĺŕ'],
  ['windows-1250', 0.22, 'łąęóżśćńź'],
  ['windows-1250', 0.24, 'éáöóőíüúű'],
  ['windows-1250', 0.17, 'čšžćđ'],
  ['windows-1250', 0.2, 'ăîşâţ'],
  ['windows-1254', 0.25, 'ıüşğçöİâ'],
  ['windows-1257', 0.2, 'ėšųįžąčūę'],
  ['windows-1257', 0.22, 'āīšēūžļņģķč'],
  ['windows-1251', 0.97, 'оеаинтсрвлкмдпуяыьгзбчйхжшюцщэфъё'],
  ['windows-1251', 0.97, 'оанитівеслркдумпязьбчгйхжшїюцщєфґ'],
  ['windows-1253', 0.97, 'αοιετσνηυρπκμλςίόάγέωήδθχύφβώξζψ'],
  ['windows-1255', 0.97, 'יוהלאתרשמבנחעדםקכפגצסןטךזףץ'],
  ['windows-1256', 0.97, 'اليمونرتبدةعسفكهحقجأشصخطزذضغثىءئإؤظآ'],
  ['windows-874', 0.97, 'านรอกเงมยลวดทสตะปบคหแจพชขใไโผซธศถภษณญฟฉฐฎ่้ัิีุูึื์็ำ'],
]

/** They stand at one place in all these encodings. */
const SHARED_SIGNS = /[‘’“”„‚–—…•€«»°·\u00A0]/gu
const WORD_WITH_ACCENTS = /(?<![a-z])[a-z]*[\u0080-\uFFFF][a-z\u0080-\uFFFF]*/gi
const STRANGER = Math.log(1e-5)
const SHARED_SIGN = -5
/** A capital letter stands at the beginning of a word. */
const CAPITAL_INSIDE = -1.5
/** In doubt, a file is written in one of these. */
const PRIOR: Record<string, number> = {
  'windows-1252': 0,
  'windows-1251': 0,
  'windows-1250': -1,
  'windows-1254': -1,
}
const RARE = -4

function likelihoods(share: number, letters: string): Map<string, number> {
  const weights = [...letters].map((_, rank) => 1 / (rank + 3))
  const sum = weights.reduce((total, weight) => total + weight)
  return new Map([...letters].map((letter, rank) => [letter, Math.log((share * weights[rank]!) / sum)]))
}

export interface Guess {
  encoding: string
  /** Logarithms: one more is nearly three times as likely. */
  likelihood: number
}

/** Chinese characters stand in two bytes: the first tells whether they are punctuation, common or rare. */
const CHINESE = [
  { encoding: 'gb18030', signs: [0xa1, 0xa3], common: [0xb0, 0xd7], rare: [0xd8, 0xf7], firstTrail: 0xa1 },
  { encoding: 'big5', signs: [0xa1, 0xa3], common: [0xa4, 0xc6], rare: [0xc9, 0xf9], firstTrail: 0x40 },
] as const
const LIKELIHOOD = { signs: -4, common: -7.2, rare: -11, strange: -14, impossible: -25, besideLetter: -1.5 }

const isIn = (byte: number, [first, last]: readonly [number, number]) => byte >= first && byte <= last
const isLetter = (byte = 0) => isIn(byte | 0x20, [0x61, 0x7a])

function guessChinese(bytes: Uint8Array, { encoding, ...rows }: (typeof CHINESE)[number]): Guess {
  let likelihood = 0
  for (let place = 0; place < bytes.length; place++) {
    const lead = bytes[place]!
    if (lead < 0x80) continue
    if (isLetter(bytes[place - 1])) likelihood += LIKELIHOOD.besideLetter
    const trail = bytes[++place] ?? 0
    if (isLetter(bytes[place + 1])) likelihood += LIKELIHOOD.besideLetter
    if (trail < 0x40) likelihood += LIKELIHOOD.impossible
    else if (trail < rows.firstTrail) likelihood += LIKELIHOOD.strange
    else {
      const row = (['signs', 'common', 'rare'] as const).find((name) => isIn(lead, rows[name]))
      likelihood += LIKELIHOOD[row ?? 'strange']
    }
  }
  return { encoding, likelihood }
}

/** The most likely reading in each encoding, the best first. */
export function guessEncodings(bytes: Uint8Array): Guess[] {
  const best = new Map<string, number>()
  const texts = new Map<string, string>()
  for (const [encoding, share, letters] of LANGUAGES) {
    const text = texts.get(encoding) ?? new TextDecoder(encoding).decode(bytes)
    texts.set(encoding, text)
    const known = likelihoods(share, letters)
    const plain = Math.log(1 - share)
    let likelihood = (PRIOR[encoding] ?? RARE) + SHARED_SIGN * (text.match(SHARED_SIGNS)?.length ?? 0)
    for (const [word] of text.replace(SHARED_SIGNS, ' ').matchAll(WORD_WITH_ACCENTS))
      for (const [place, sign] of [...word].entries()) {
        const small = sign.toLowerCase()
        if (place && sign !== small) likelihood += CAPITAL_INSIDE
        likelihood += sign < '\x80' ? plain : (known.get(sign) ?? known.get(small) ?? STRANGER)
      }
    best.set(encoding, Math.max(best.get(encoding) ?? -Infinity, likelihood))
  }
  return [
    ...Array.from(best, ([encoding, likelihood]) => ({ encoding, likelihood })),
    ...CHINESE.map((chinese) => guessChinese(bytes, chinese)),
  ].sort((a, b) => b.likelihood - a.likelihood)
}
