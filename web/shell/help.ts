/** The one way to help on a subject: the help site where one is set, else the help centre's own document. */
import { helpDocumentId, type HelpSubject } from '@common/service/support'
import { languageOf } from '@common/texts/define'
import { hasHelpSite, openHelpPage } from '@web/services'
import { pageRouter } from './router/pageRouter'
import { openSheet } from './sheets'

const SITE_PATHS: Partial<Record<HelpSubject, string>> = {
  tags: '/basic/tag.html',
  review: '/advance/lucky.html',
  mcp: '/advance/mcp/',
  webhook: '/advance/api.html',
  shortcuts: '/advance/shortcuts.html',
  insight: '/ai/insight.html',
  agent: '/ai/agent.html',
  map: '/advance/cognitive-map.html',
  voice: '/ai/aivoice.html',
}

/** Without a subject it opens at the start. `sitePath` names another page of the site than the subject's own. */
export function openHelp(subject?: HelpSubject, sitePath = subject && SITE_PATHS[subject]): void {
  if (hasHelpSite()) return openHelpPage(sitePath ?? '/')
  const docId = subject && helpDocumentId(subject, languageOf(document.documentElement.lang) ?? 'zh')
  const router = pageRouter()
  if (router.currentRoute.value.name === 'mine') openSheet('help_center', { docId })
  else void router.push({ name: 'feedback', query: { doc_id: docId } })
}
