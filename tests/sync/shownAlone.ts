/**
 * One rule more for a device that is alone and always online: no sync changes what its user has just written or chosen.
 */
import { isLive } from '@web/data'
import type { Device } from './device'
import type { FoundFault } from './findFaults'
import type { Step } from './schedule'

/** What the user sees of each memo, in the bin too, and of each tag with its marks. */
export async function shownOn({ windows }: Device): Promise<Map<string, string>> {
  const { DBUtil, context } = windows[0]!.client
  const { memos, tagInfos, tags } = context.database
  const live = (await memos.toArray()).filter(isLive)
  const shown = new Map<string, string>()
  for (const { id, content, created_at_long, files = [] } of live) {
    const sizes = files.map(({ size, file }) => size ?? file?.size)
    shown.set(`memo ${id}`, JSON.stringify([content, created_at_long, sizes]))
  }
  const pinned = live.filter(({ pin }) => pin).sort((a, b) => b.pin - a.pin)
  shown.set('pinned', pinned.map(({ id }) => id).join())
  for (const { id, content } of await DBUtil.listRecycle()) shown.set(`memo ${id} in the bin`, content)
  const marked = new Map((await tagInfos.toArray()).map((tag) => [tag.name, tag]))
  for (const { name } of await tags.toArray()) {
    const { pin = 0, icon_value = -1 } = marked.get(name) ?? {}
    shown.set(`#${name}`, pin || icon_value !== -1 ? `${pin} ${icon_value}` : '')
  }
  return shown
}

/** Whether views offer a step. They list only tags that a memo carries. */
export function isOffered(step: Step, shown: Map<string, string>): boolean {
  if ('memo' in step || !('tag' in step)) return true
  if (!shown.has(`#${step.tag}`)) return false
  // Where two tags become one, the service decides which marks stay.
  const isMarked = [...shown].some(([name, marks]) => marks && `${name}/`.startsWith(`#${step.tag}/`))
  return step.do !== 'rename-tag' || !shown.has(`#${step.to}`) || !isMarked
}

export const changesOf = (chosen: Map<string, string>, now: Map<string, string>): FoundFault[] =>
  [...new Set([...chosen.keys(), ...now.keys()])]
    .filter((name) => chosen.get(name) !== now.get(name))
    // Who erases a memo right after an edit finds it in the bin again: the service seems to know a newer one.
    .filter((name) => chosen.has(name) || !name.endsWith('in the bin'))
    .map((name) => ({
      kind: 'changed by a sync',
      what: `${name}: ${chosen.get(name)}, then ${now.get(name)}`,
    }))
