import { computed } from 'vue'
import { DAY_MS } from '@common/durations'
import { DBUtil } from '@web/data'
import { ApiClient, newerWins } from '@web/services'
import { unescapeHtml } from '@web/services/text'
import { storedValue, asNumber } from '../pageStorage'
import { keep, type Emoji, type RootState } from './state'

const RECENT_EMOJIS = 18
const EMOJIS_FRESH_MS = 7 * DAY_MS
/** Stands for the icon of a tag whose icon was removed. */
const NO_ICON = -1

const emojisUpdatedAt = storedValue('emojis_updated_at', asNumber(0))

/** The tags of the sidebar, their icons, and which rows are open. */
export function tagsPart(state: RootState) {
  const opener = (field: 'expandedTagValues' | 'expandedPinnedTagValues') => {
    const without = (path: string) => state[field].filter((open) => open !== path)
    return {
      /** The path may be written as in a memo. */
      add(path: string) {
        const shown = unescapeHtml(path)
        keep(state, field, [shown, ...without(shown)])
      },
      remove: (path: string) => keep(state, field, without(path)),
    }
  }
  const beginTags = newerWins()
  const beginPinnedTags = newerWins()
  const all = opener('expandedTagValues')
  const pinned = opener('expandedPinnedTagValues')

  return {
    tagEmojiObj: computed(() => state.emoji_tag),

    async loadTags() {
      const isNewer = beginTags()
      const tags = await DBUtil.getTags()
      if (!isNewer()) return
      state.tags = tags
      const icons = state.tags.flatMap(({ name, icon_value }) => (icon_value ? [[name, icon_value]] : []))
      keep(state, 'emoji_tag', Object.fromEntries(icons))
    },
    async loadPinnedTags() {
      const isNewer = beginPinnedTags()
      const tags = await DBUtil.getPinnedTags()
      if (isNewer()) state.pinned_tags = tags
    },

    addExpandedTagValue: all.add,
    removeExpandedTagValue: all.remove,
    addExpandedPinnedTagValue: pinned.add,
    removeExpandedPinnedTagValue: pinned.remove,
    expandAllTags: (isOpen: boolean) => keep(state, 'expand_all_tags', isOpen ? 1 : 0),

    /** Shows a new icon at once, before the tags are read anew. Nothing or -1 removes it. */
    setTagIconImmediate({ tag_name, emoji }: { tag_name: string; emoji: string | number | null }) {
      const hasIcon = Boolean(emoji) && emoji !== NO_ICON
      const { [tag_name]: _former, ...others } = state.emoji_tag ?? {}
      keep(state, 'emoji_tag', hasIcon ? { ...others, [tag_name]: emoji! } : others)

      const icon = hasIcon
        ? { icon_type: 'emoji', icon_value: emoji! }
        : { icon_type: null, icon_value: NO_ICON }
      for (const tag of [...state.tags, ...state.pinned_tags])
        if (tag.name === tag_name) Object.assign(tag, icon)
    },
    set_recent_tags(emoji: string) {
      if (state.recent_tags.includes(emoji)) return
      keep(state, 'recent_tags', [...state.recent_tags, emoji].slice(-RECENT_EMOJIS))
    },

    /** The emojis that the icon picker offers. */
    async get_emojis() {
      const isFresh = Date.now() - emojisUpdatedAt.read() < EMOJIS_FRESH_MS
      if (isFresh && state.emojis.length > 0) return
      // Without a connection a tag can still be renamed.
      const outcome = await ApiClient.get<Emoji[]>('/emoji', {}, { silent: 'failures' })
      if (outcome.kind !== 'done' || !Array.isArray(outcome.data)) return
      keep(state, 'emojis', outcome.data)
      emojisUpdatedAt.write(Date.now())
    },
  }
}
