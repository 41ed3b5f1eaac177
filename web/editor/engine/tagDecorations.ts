import { Extension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { findTags } from '@common/memos/tagRule'
import { BEFORE_SIGN } from '@web/services/text'
import { blockText, changedRange, forEachTextBlock } from './changedRange'

const BEGUN = new RegExp(`(?:^|${BEFORE_SIGN})#$`)

/** What will be stored as tags. At the end of a line the sign alone begins one: so nothing moves with its first letter. */
function tagsOf(block: Node) {
  const text = blockText(block).replaceAll('\uFFFC', ' ')
  const tags = findTags(text)
  return BEGUN.test(text) ? [...tags, { index: text.length - 1, tag: '#' }] : tags
}

/** From this length on, a paragraph does without what makes WebKit lay it out as a whole for every key. */
const LONG_PARAGRAPH = 1000

function tagsBetween(doc: Node, range: { from: number; to: number }): Decoration[] {
  const tags: Decoration[] = []
  forEachTextBlock(doc, range, (block, start) => {
    if (block.content.size > LONG_PARAGRAPH)
      tags.push(Decoration.node(start - 1, start - 1 + block.nodeSize, { class: 'is-long' }))
    for (const { index, tag } of tagsOf(block)) {
      const from = start + index
      tags.push(Decoration.inline(from, from + tag.length, { class: 'mention' }))
    }
  })
  return tags
}

/** Shows tags as such while they are written. They are plain text in the memo. */
export const TagDecorations = Extension.create({
  name: 'hashtag',

  addProseMirrorPlugins() {
    const plugin: Plugin<DecorationSet> = new Plugin({
      key: new PluginKey('hashtag'),
      state: {
        init: (_config, { doc }) =>
          DecorationSet.create(doc, tagsBetween(doc, { from: 0, to: doc.content.size })),
        apply(transaction, tags) {
          const { doc, mapping } = transaction
          const range = changedRange([transaction])
          if (!range) return tags
          const moved = tags.map(mapping, doc)
          let [from, to] = [range.from, range.to]
          forEachTextBlock(doc, range, (block, start) => {
            from = Math.min(from, start)
            to = Math.max(to, start + block.content.size)
          })
          return moved.remove(moved.find(from, to)).add(doc, tagsBetween(doc, range))
        },
      },
      props: {
        decorations: (state) => plugin.getState(state),
      },
    })
    return [plugin]
  },
})
