/**
 * Mends what a PDF says its characters are. Chinese fonts draw "一", "人", "文" and some two hundred more with the
 * same shape as the dictionary radical, and the printer then notes the radical. It looks alike, but a search for
 * the word finds nothing, and what is copied is another text.
 */
import { appendFile, readFile } from 'node:fs/promises'
import { inflateSync } from 'node:zlib'

/** Radicals that Unicode's own normalising does not lead to their character, each with that character. */
const PAIRS =
  '⺂乛⺃乚⺅亻⺉刂⺏尣⺐尢⺒巳⺓幺⺔彑⺕彐⺖忄⺘扌⺙攵⺛旡⺞歺⺠民⺡氵⺣灬⺤爫⺦丬⺨犭⺭礻⺯糹⺰纟⺱罓⺹耂⺺肀⺾艹⻂衤⻅见⻆角⻈讠⻉贝' +
  '⻋车⻌辶⻐钅⻑長⻒镸⻓长⻔门⻖阝⻘青⻙韦⻚页⻛风⻜飞⻝食⻟飠⻠饣⻢马⻣骨⻤鬼⻥鱼⻦鸟⻧卤⻨麦⻩黄⻪黾⻫斉⻬齐⻮齿⻯竜⻰龙⻱龜⻲亀⼾户'

const isRadical = (code: number) => code >= 0x2e80 && code <= 0x2fd5

function characterOf(code: number): string {
  const radical = String.fromCharCode(code)
  const place = PAIRS.indexOf(radical)
  const character = !isRadical(code) ? radical : place < 0 ? radical.normalize('NFKC') : PAIRS[place + 1]!
  return `<${character.charCodeAt(0).toString(16).padStart(4, '0')}>`
}

/** A line names one shape, or a run of them, and the character that the first stands for. */
const withoutRadicals = (table: string) =>
  table.replace(/^(<(\w+)> (?:<(\w+)> )?)<(2[EF]\w\w)>$/gim, (_, shapes, first, last, character) => {
    const code = parseInt(character, 16)
    if (!last) return shapes + characterOf(code)
    const length = parseInt(last, 16) - parseInt(first, 16) + 1
    return `${shapes}[${Array.from({ length }, (_, step) => characterOf(code + step)).join(' ')}]`
  })

/** The numbers of the objects that are such tables. */
function* tablesIn(pdf: Buffer): Generator<string> {
  for (let place = 0; (place = pdf.indexOf('/ToUnicode ', place + 1)) > 0;) {
    const number = /^\/ToUnicode (\d+) 0 R/.exec(pdf.toString('latin1', place, place + 32))?.[1]
    if (number) yield number
  }
}

function readTable(pdf: Buffer, number: string): string {
  const start = pdf.indexOf(`\n${number} 0 obj`)
  const [head, size] =
    /^.*?\/Length (\d+)\s*>>\s*stream\r?\n/s.exec(pdf.toString('latin1', start, start + 120)) ?? []
  if (start < 0 || !head) return ''
  const bytes = pdf.subarray(start + head.length, start + head.length + Number(size))
  return (head.includes('FlateDecode') ? inflateSync(bytes) : bytes).toString('latin1')
}

/** Appends the mended tables, as a PDF takes any later change. A file of another build stays as it is. */
export async function mendPdfText(path: string): Promise<void> {
  const pdf = await readFile(path)
  const end = pdf.toString('latin1', Math.max(pdf.length - 1024, 0))
  const [, trailer, lastIndex] = /trailer\s*<<(.*)>>\s*startxref\s+(\d+)\s+%%EOF\s*$/s.exec(end) ?? []
  if (!trailer) return

  let objects = '\n'
  let index = ''
  for (const number of new Set(tablesIn(pdf))) {
    const table = readTable(pdf, number)
    const mended = withoutRadicals(table)
    if (mended === table) continue
    index += `${number} 1\n${String(pdf.length + objects.length).padStart(10, '0')} 00000 n \n`
    objects += `${number} 0 obj\n<</Length ${mended.length}>>\nstream\n${mended}\nendstream\nendobj\n`
  }
  if (!index) return
  const closing = `trailer\n<<${trailer}\n/Prev ${lastIndex}>>\nstartxref\n${pdf.length + objects.length}\n%%EOF\n`
  await appendFile(path, `${objects}xref\n0 1\n0000000000 65535 f \n${index}${closing}`, 'latin1')
}
