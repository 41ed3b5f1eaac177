/** The short titles by which the chat shows the memos that a text links to. */
import { shallowReactive } from 'vue'
import { isText } from '@common/checks'
import { DBUtil } from '@web/data'
import { ApiClient, servicePath } from '@web/services'
import { plainTextOf } from '@web/services/text'
import { translate } from '@web/shell/i18n'
import { dataIn } from '../protocol/loose'
import { linksIn } from './messageTokens'

const LONGEST_LABEL = 24
const TAG = /<\/?[a-z][^>]*>/i

export function memoContentToText(content: string): string {
  const text = plainTextOf(content)
  // Some imports have left markup that was escaped once too often.
  return TAG.test(text) ? plainTextOf(text) : text
}

export function getMemoReferenceLabel(text: string): string {
  const characters = [...text.slice(0, LONGEST_LABEL * 2 + 1)]
  if (characters.length > LONGEST_LABEL) return `${characters.slice(0, LONGEST_LABEL).join('')}…`
  return text || translate('agentChatPage.composer.referencedMemo')
}

async function findContent(slug: string): Promise<unknown> {
  const memo = await DBUtil.getMemo(slug)
  if (memo) return memo.content
  return dataIn(await ApiClient.get<{ content: unknown }>(servicePath`/memo/${slug}`, {}, { silent: true }))
    .content
}

export function useMemoLabels() {
  const memoLabels = shallowReactive<Record<string, string>>({})
  /** Each memo is looked for once: beside a dead link, every key would send a request. */
  const asked = new Set<string>()

  async function resolve(slug: string): Promise<void> {
    if (!slug || memoLabels[slug] || asked.has(slug)) return
    asked.add(slug)
    const content = await findContent(slug)
    if (isText(content)) memoLabels[slug] = getMemoReferenceLabel(memoContentToText(content))
  }

  return {
    memoLabels,
    resolveMemoLabelsFromText: (text: string) =>
      Promise.all(linksIn(text).map(({ memoSlug }) => resolve(memoSlug))),
  }
}
