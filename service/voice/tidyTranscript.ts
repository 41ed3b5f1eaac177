/** Takes out what people say while they think, and what they say twice. It adds no word. */
export function tidyTranscript(transcript: string): string {
  const tidy = transcript
    .replace(/[嗯呃]+[，、,]?|(?<=^|[，。！？\s])(?:那个|就是说|啊)[，、,]/g, '')
    .replace(/\b(?:u+m+|u+h+|erm)\b,?/gi, '')
    .replace(/\b(\p{Script=Latin}+)(?:\s+\1\b)+/giu, '$1')
    .replace(/\s+/g, ' ')
    .replace(/ ([,.!?，。！？])/g, '$1')
    .replace(/^[ ,，、]+|(?<![ ,，、])[ ,，、]+$/g, '')
  if (!tidy) return transcript.trim()
  const end = /\p{Script=Han}$/u.test(tidy) ? '。' : /[\p{L}\p{N}]$/u.test(tidy) ? '.' : ''
  return tidy.charAt(0).toUpperCase() + tidy.slice(1) + end
}
