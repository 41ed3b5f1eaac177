import type { ScopeFilter } from '@common/insight/scope'
import type { MemoryColdstartStatus, MemoryDocs, MemoryItem } from '@common/memory'
import type { Language } from '@common/texts/define'
import memoryTexts from '@common/texts/memoryService'
import { readScope } from '../insight/reading'
import type { JobKind } from '../jobs/jobs'
import { pause, takeScript } from '../simulation/ai'
import { FINDERS, fragmentsOf, questionsOf, writeDocs } from './extraction'
import { writeMemoryDocs } from './memory'

const STEP_MS = 550

interface Order {
  filter: ScopeFilter
  zone: string
  language: Language
}

interface Extraction {
  docs: MemoryDocs
  fragments: MemoryItem[]
  questions: string[]
}

export const memoryJob: JobKind<Order, Extraction, MemoryColdstartStatus> = {
  name: 'memory',
  // Nothing is kept before the end, so it simply begins again.
  afterRestart: 'resume',

  async run(job) {
    const { filter, zone, language } = job.input
    const script = takeScript(job.backend, job.account, 'memory')
    let progress: MemoryColdstartStatus = {}
    async function reach(change: MemoryColdstartStatus) {
      job.save((progress = { ...progress, ...change }))
      await pause(job, STEP_MS)
    }

    await reach({ status: 'pending' })
    const memos = await readScope(job, filter, zone)
    if (memos.length === 0) throw new Error(memoryTexts.texts.refusals.noMemos[language])
    await reach({ status: 'loading', memo_count: memos.length })

    const findings = []
    for (const [batch_completed, find] of FINDERS.entries()) {
      await reach({ status: 'extracting', batch_completed, batch_total: FINDERS.length })
      findings.push(...find(memos))
    }
    if (script?.error) throw new Error(script.error)
    const fragments = fragmentsOf(findings, language)
    await reach({ status: 'merging', batch_completed: FINDERS.length, memory_count: fragments.length })
    return { fragments, docs: writeDocs(memos, fragments, language), questions: questionsOf(memos, language) }
  },

  onEnd({ account, result }, { backend }) {
    if (result) writeMemoryDocs(backend, account, result.docs)
  },
}
