/*
 * Carries out an insight as a job: it reads the memos, streams progress, thinking and report as
 * delta frames, and returns the finished report. What a run needs from the request, language and
 * time zone included, comes from job.input, since it works apart from the call that started it. An
 * error thrown on the way leaves the job without a result, and failureOf turns it into words for
 * the user.
 */
import type { InsightDelta } from '@common/insight/records'
import { LEAST_MEMOS_OF_INSIGHT, type ScopeFilter } from '@common/insight/scope'
import { fillText, type Language } from '@common/texts/define'
import insightTexts from '@common/texts/insightService'
import { INTERRUPTED, type Job, type JobKind } from '../jobs/jobs'
import { inPieces, pause, takeScript } from '../simulation/ai'
import { readChosen, readScope } from './reading'
import { writeReport, type Report } from './report'

const { report: texts, refusals } = insightTexts.texts
const READING_MS = 500
const THINKING_MS = 700

export interface InsightOrder {
  source: string
  title: string
  /** 0 for memos that the user chose. */
  template_id: number
  /** Of a perspective that the user made. */
  prompt: string
  memos: { slugs: string[] } | { filter: ScopeFilter }
  zone: string
  language: Language
}

export type InsightResult = Report & { think: string }
export type InsightJob = Job<InsightOrder, InsightResult>

/** Why it ended without a report, for the user. */
export const failureOf = ({ error, input }: InsightJob): string =>
  error && error !== INTERRUPTED ? error : refusals.interrupted[input.language]

/** Its frames are "delta", and at the end "done" or "error". */
export const insightJob: JobKind<InsightOrder, InsightResult> = {
  name: 'insight',
  // Half a report is out already, and the memos may have changed since.
  afterRestart: 'fail',

  async run(job) {
    const { memos: wanted, zone, language, title } = job.input
    const tell = (delta: InsightDelta) => job.emit('delta', delta)
    const script = takeScript(job.backend, job.account, 'insight')

    const memos =
      'slugs' in wanted ? readChosen(job, wanted.slugs, zone) : await readScope(job, wanted.filter, zone)
    const count = memos.length
    // Memos deleted since they were chosen are not read, so a choice that wasn't empty can still
    // end here with a count of 0.
    if (count < ('slugs' in wanted ? 1 : LEAST_MEMOS_OF_INSIGHT)) throw new Error(refusals.tooFew[language])
    tell({ insight_progress: { message: fillText(texts.reading[language], { count }) } })
    await pause(job, READING_MS)

    const think = fillText(texts.thinking[language], { count, title })
    for await (const piece of inPieces(job, think, THINKING_MS)) tell({ reasoning_content: piece })
    // Thrown only after the thinking went out, so a reader has seen frames by the time the error
    // comes.
    if (script?.error) throw new Error(script.error)

    const report = writeReport(memos, job.input)
    const content = script?.text ?? report.content
    // Sent before the text, because the text refers to these memos by number. They come from the
    // memos that were read, even where a script's text replaces the report's.
    tell({ reference_memos: report.ref_slugs })
    for await (const piece of inPieces(job, content)) tell({ content: piece })
    return { ...report, content, think }
  },

  onEnd(job, { emit }) {
    if (job.status === 'completed') emit('done', null)
    else emit('error', { message: failureOf(job) })
  },
}
