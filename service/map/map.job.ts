/*
 * Turns an account's memos into a map of dots, contour lines and named peaks. The run reads the
 * memos page by page while it counts their words, makes a vector of each memo, lays the vectors
 * out on a plane, raises a relief from the dots and names its summits. Memos, vectors and
 * positions share one index all the way, and a summit's members are such indexes, so nothing may
 * be filtered or sorted between these steps. Each saved progress value is what the map endpoint
 * shows as the status while the job runs.
 */
import { tagsIn } from '@common/memos/tagRule'
import type { CognitiveMapPeak, CognitiveMapResult, RunningStatus } from '@common/service/cognitiveMap'
import type { JobKind, RunningJob } from '../jobs/jobs'
import { takeScript } from '../simulation/ai'
import { writeDocument } from '../storage/documents'
import { zoneClock } from '../time'
import { isCharacter, keywordsOf, textOf, wordsOf, wordsOfKeyword } from '../words'
import { layOut } from './layout'
import { type Breathe, embed, type Word } from './meaning'
import { reliefOf, rounded, type Summit } from './relief'

export const MAP_DOCUMENT = 'cognitive-map'
/**
 * The skip reasons below carry this number in their text, so the two have to change together.
 */
const FEWEST_MEMOS = 30
/** The beginning of a long text tells its subject. */
const CHARACTERS_READ = 1000
const MEMOS_FOR_A_NAME = 150
/**
 * Factors that embed multiplies into a word's weight, where a plain word has 1.
 */
const TAG_WEIGHT = 2
const CHARACTER_WEIGHT = 0.5

type MapJob = RunningJob<{ timeZone: string }, RunningStatus>
interface Row {
  id: number
  slug: string
  content: string
  created_at: number
}

/**
 * Goes on right behind the last row by time and id together. With the time alone, memos of the
 * same moment would be lost or read twice where a page ends between them.
 */
const NEXT_PAGE = `
  SELECT id, slug, content, created_at FROM memos
  WHERE account = ?1 AND deleted_at = 0 AND created_at >= ?2 AND (created_at > ?2 OR id > ?3)
  ORDER BY created_at, id LIMIT 200`

async function readMemos({ backend, account, input, breathe }: MapJob) {
  const clock = zoneClock(input.timeZone)
  const vocabulary = new Map<string, Word>()
  // Gives the same Word object for the same name each time. The embedding looks words up by object
  // identity, so a copy would not be found there.
  function count(name: string): Word {
    let word = vocabulary.get(name)
    if (!word) {
      const weight = name.startsWith('#') ? TAG_WEIGHT : isCharacter(name) ? CHARACTER_WEIGHT : 1
      vocabulary.set(name, (word = { frequency: 0, weight }))
    }
    word.frequency++
    return word
  }

  const memos = []
  // Starts before any real memo. The loop ends on an empty page, whose last row is undefined.
  let last: Pick<Row, 'created_at' | 'id'> | undefined = { created_at: Number.MIN_SAFE_INTEGER, id: 0 }
  while (last) {
    const rows: Row[] = backend.database.all(NEXT_PAGE, [account, last.created_at, last.id])
    for (const { id, slug, content, created_at } of rows) {
      const text = textOf(content).slice(0, CHARACTERS_READ)
      // Tags are taken from the whole memo, words only from its beginning. The # keeps a tag apart
      // from a plain word of the same spelling.
      const tags = tagsIn(content)
      const words = [...wordsOf(text), ...tags.map((tag) => `#${tag}`)].map(count)
      memos.push({ id, slug, text, tags, words, date: clock.textOf(created_at).slice(0, 10) })
      await breathe()
    }
    last = rows.at(-1)
  }
  return { memos, vocabulary }
}

/** The words of a summit's memos that are common there and rare elsewhere, the most telling first. */
async function namesOf(
  { members }: Summit,
  { memos, vocabulary }: Awaited<ReturnType<typeof readMemos>>,
  breathe: Breathe,
): Promise<string[]> {
  // Reads an even sample of a large summit: of 400 members the stride is 3, and 134 are read.
  const stride = Math.ceil(members.length / MEMOS_FOR_A_NAME)
  const read = members.filter((_, at) => at % stride === 0).map((index) => memos[index]!)
  const counts = new Map<string, number>()
  for (const { text, tags } of read) {
    for (const name of [...tags.map((tag) => `#${tag}`), ...keywordsOf(text)])
      counts.set(name, (counts.get(name) ?? 0) + 1)
    await breathe()
  }

  function scoreOf(name: string, count: number) {
    const words = name.startsWith('#') ? [name] : wordsOfKeyword(name)
    // A phrase can stand in no more memos than its rarest word does, so the lowest frequency is
    // the bound.
    const everywhere = Math.min(memos.length, ...words.map((word) => vocabulary.get(word)?.frequency ?? 1))
    const liking = name.startsWith('#') ? 1.2 : isCharacter(name) ? 0.3 : 1
    // The count times the share of the word's memos that lie here; the stride scales the sample up
    // to all members. With stride 1, a plain word in 20 memos here and 80 everywhere scores 20 ×
    // 0.25 = 5, and one in 8 here and 8 everywhere scores 8.
    return liking * count * Math.min(1, (count * stride) / everywhere)
  }
  // Names that only one of the read memos has are dropped, and so are those without a letter. A
  // nested tag keeps its last part: #work/trips becomes trips.
  return [...counts]
    .filter(([name, count]) => count > 1 && /\p{L}/u.test(name))
    .map(([name, count]) => ({ name, score: scoreOf(name, count) }))
    .sort((a, b) => b.score - a.score)
    .slice(0, 8)
    .map(({ name }) => name.replace(/^#(.*\/)?/, ''))
}

/** The map itself is kept as a document, so that asking how a run stands never reads megabytes. */
export const mapJob: JobKind<MapJob['input'], { skipped_reason?: string }, RunningStatus> = {
  name: 'cognitive-map',
  // It costs nothing of the month, and the user can ask again.
  afterRestart: 'fail',

  async run(job) {
    const script = takeScript(job.backend, job.account, 'map')
    job.save('loading_memos')
    const reading = await readMemos(job)
    const { memos, vocabulary } = reading
    if (memos.length < FEWEST_MEMOS) return { skipped_reason: 'total_lt_30' }
    // Memos without words or tags would get no vector, so there must be enough of the others too.
    if (memos.filter(({ words }) => words.length).length < FEWEST_MEMOS)
      return { skipped_reason: 'valid_lt_30' }

    job.save('loading_embeddings')
    const vectors = await embed(
      memos.map(({ words }) => words),
      [...vocabulary.values()],
      job.breathe,
    )
    job.save('reducing')
    const positions = await layOut(vectors, job.breathe)
    job.save('densitying')
    const { contours, summits } = await reliefOf(positions)
    // Thrown before the document is written, so an earlier map survives the failure.
    if (script?.error) throw new Error(script.error)

    job.save('naming_peaks')
    const peaks: CognitiveMapPeak[] = []
    // Summits come densest first, so the denser one has first choice of a name. A summit whose
    // names are all taken gets no peak.
    for (const summit of summits) {
      const names = await namesOf(summit, reading, job.breathe)
      const name = names.find((name) => peaks.every((peak) => peak.name !== name))
      if (name) peaks.push({ x: summit.x, y: summit.y, density: summit.density, name })
    }
    const points = memos.map(({ id, slug, date }, index) => {
      const [x, y] = positions[index]!
      return { memo_id: id, slug, date, x: rounded(x), y: rounded(y) }
    })
    writeDocument(job.backend, job.account, MAP_DOCUMENT, {
      points,
      contours,
      peaks,
    } satisfies CognitiveMapResult)
    return {}
  },
}
