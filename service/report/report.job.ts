import { replaceMarkup } from '@common/memos/markup'
import { tagsIn } from '@common/memos/tagRule'
import type { AnnualReport } from '@common/service/annualReport'
import type { JobKind } from '../jobs/jobs'
import { zoneClock } from '../time'
import { textOf } from '../words'
import { personaReader } from './persona'
import { quoteReader } from './quotes'
import { surpriseReader } from './surprises'
import { themeReader } from './themes'

/** The year on the user's clock. It ends just before `until`; both are Unix seconds. */
export interface ReportYear {
  timeZone: string
  from: number
  until: number
}

interface Row {
  id: number
  content: string
  created_at: number
  images: number
  recordings: number
}

const filesOf = (types: string) =>
  `(SELECT count(*) FROM json_each(memos.files) JOIN files ON files.id = value WHERE files.type IN (${types}))`

const NEXT_PAGE = `
  SELECT id, content, created_at, ${filesOf(`'image'`)} AS images, ${filesOf(`'audio', 'recorded'`)} AS recordings
  FROM memos WHERE account = ?1 AND deleted_at = 0
    AND created_at >= ?2 AND (created_at > ?2 OR id > ?3) AND created_at < ?4
  ORDER BY created_at, id LIMIT 200`

/** Reads the year's live memos once, and lets every part of the report count along. */
export const reportJob: JobKind<ReportYear, AnnualReport> = {
  name: 'annual-report',
  // Whoever asks next starts it anew.
  afterRestart: 'fail',

  async run({ backend, account, input, breathe }) {
    const clock = zoneClock(input.timeZone)
    const readers = {
      quotes: quoteReader(),
      themes: themeReader(),
      surprises: surpriseReader(),
      persona: personaReader(),
    }
    const totals = { memo_count: 0, total_chars: 0, image_count: 0, voice_count: 0 }
    let first: AnnualReport['first_memo'] | undefined

    let last: Pick<Row, 'created_at' | 'id'> | undefined = { created_at: input.from, id: 0 }
    while (last) {
      const rows: Row[] = backend.database.all(NEXT_PAGE, [account, last.created_at, last.id, input.until])
      for (const { content, created_at, images, recordings } of rows) {
        const time = clock.textOf(created_at)
        const length = replaceMarkup(content, () => '').length
        const memo = { content, text: textOf(content), length, tags: tagsIn(content), time }
        first ??= { content, created_at: time }
        totals.memo_count++
        totals.total_chars += length
        totals.image_count += images
        totals.voice_count += recordings
        for (const reader of Object.values(readers)) reader.read(memo)
        await breathe()
      }
      last = rows.at(-1)
    }

    return {
      ...totals,
      first_memo: first ?? { content: '', created_at: '' },
      report_data: {
        quotes: readers.quotes.result(),
        themes: readers.themes.result(),
        surprises: readers.surprises.result(),
        persona: readers.persona.result(),
      },
    }
  },
}
