/**
 * Gives tags another name or another place, which is the same: every memo that carries the tag, or one below
 * it, gets the old path replaced by the new one.
 */
import { ref } from 'vue'
import { DBUtil } from '@web/data'
import { messageBoxConfirm, useSnackbar } from '@web/kit'
import { eventBus, eventTracker } from '@web/services'
import { unescapeHtml } from '@web/services/text'
import { showMemos } from '@web/shell/home'
import { translate } from '@web/shell/i18n'
import { useRootStore } from '@web/store'
import TagMovePicker from '../move/TagMovePicker.vue'
import TagMovePreview from '../move/TagMovePreview.vue'
import {
  countDescendants,
  dropParentSegment,
  isMerge,
  isSameOrDescendantTag,
  movedTagPath,
  parentTagPath,
  stripTagWhitespace,
  tagDepth,
  tagPrefixes,
  validateTagPath,
} from '../tagPath'
import type { TagTreeNode } from '../tagTree'
import { followSelection, keepRowsOpen } from './followRenamed'
import { tellWhile, whenSyncRests } from './longWork'

const UNDO_MS = 5000

const text = (key: string, values?: Record<string, string>) => translate(`components.TagTree.${key}`, values)

/**
 * Unescaped, since the paths that they are compared with are plain text.
 */
const tagNamesInUse = (): string[] => useRootStore().tags.map(({ name }) => unescapeHtml(name))

/** Says what forbids the name, if anything does. */
function isTargetRefused(target: string): boolean {
  const fault = validateTagPath(target)
  if (fault) useSnackbar().error(text(fault === 'empty' ? 'tag_cannot_be_empty' : 'messages.rename_tag_tips'))
  return fault !== null
}

/**
 * Each caller gets its own `isMoving`. The public methods check it before they begin, and `rename`
 * is the one place where the paths are really changed.
 */
export function useTagMove() {
  const isMoving = ref(false)

  /** Answers whether it was done. The user knows by then why not. */
  async function rename(oldPath: string, newPath: string): Promise<boolean> {
    isMoving.value = true
    // If the sync has not come to rest within the default patience, this gives false and nothing
    // is renamed.
    const work = async () => (await whenSyncRests()) && DBUtil.renameTag(oldPath, newPath)
    // The flag falls on failure too, or no further move could start from this view.
    const isDone = await tellWhile(text('messages.waiting'), work()).finally(() => (isMoving.value = false))
    if (!isDone) {
      // A sync that still runs is named as the reason; otherwise the rename itself did not
      // succeed.
      useSnackbar().error(text(DBUtil.isPulling ? 'messages.reject' : 'delete_tag_messages.error'))
      return false
    }
    // Comes after the rename and reads the expanded rows under the old path to open the same ones
    // under the new.
    keepRowsOpen(oldPath, newPath)
    eventBus.emit('calcTagTree')
    return true
  }

  /** Renames a tag, and shows its memos. */
  async function renameTag(oldPath: string, newPath: string): Promise<boolean> {
    if (isMoving.value || !oldPath || !newPath || newPath === oldPath || isTargetRefused(newPath))
      return false
    if (!(await rename(oldPath, newPath))) return false
    // Decides under which of the two lists, pinned or all tags, the new name is chosen.
    const wasPinned = useRootStore().pinned_selected_tag === oldPath
    showMemos({ [wasPinned ? 'pinnedTag' : 'tag']: newPath, replaces: true })
    return true
  }

  async function move(node: TagTreeNode, target: string, successText: string): Promise<void> {
    // Asked before the rename, because afterwards the target is in use in any case.
    const isMerged = isMerge(node.value, target, tagNamesInUse())
    if (!(await rename(node.value, target))) return
    followSelection(node.value, target)
    const message = text(successText, { target })
    // No undo is offered for a merge: replacing the path back would also take along the memos that
    // had the target before.
    if (isMerged) useSnackbar().show(message)
    else
      useSnackbar().show({
        message,
        duration: UNDO_MS,
        buttonText: text('delete_tag_messages.undo'),
        // The paths are swapped: after "a/b/c" became "a/c", the undo renames "a/c" to "a/b/c".
        onButtonClick: () => void undoMove(target, node.value),
      })
  }

  async function undoMove(current: string, previous: string): Promise<void> {
    if (isMoving.value) return
    // Set before the wait, so that no other move starts during it. `rename` sets it again and
    // clears it at its end.
    isMoving.value = true
    // The move itself has started a sync, and the undo must not fail for that.
    await tellWhile(text('move_up_messages.undo_waiting'), whenSyncRests(Infinity))
    eventTracker.track('left_nav_tag_move_undo')
    if (!(await rename(current, previous))) return
    followSelection(current, previous)
    useSnackbar().show(text('move_up_messages.undone', { target: previous }))
  }

  /** Moves a tag out of its parent: "a/b/c" becomes "a/c". */
  async function moveTagUp(node: TagTreeNode, isPinned = false): Promise<void> {
    // An empty or unchanged result, with no parent left to drop, ends here without a message.
    const target = stripTagWhitespace(dropParentSegment(node.value))
    if (isMoving.value || !target || target === node.value || isTargetRefused(target)) return
    // The counts are awaited while the arguments are built, so the box opens only once they are
    // known.
    const isAgreed = await messageBoxConfirm('', {
      type: 'info',
      title: text('move_up_messages.title'),
      confirmButtonText: text('move_up_messages.confirm'),
      cancelButtonText: text('move_up_messages.cancel'),
      constrainHeight: true,
      messageComponent: TagMovePreview,
      messageProps: {
        tagName: node.value,
        targetName: target,
        targetExists: isMerge(node.value, target, tagNamesInUse()),
        ...(await sizeOf(node)),
      },
    })
    if (!isAgreed) return
    // Tracked once the user has agreed, even if the rename then fails.
    eventTracker.track('left_nav_tag_move_up', { is_pin: isPinned, depth: tagDepth(node.value) })
    await move(node, target, 'move_up_messages.success')
  }

  /** Lets the user choose another parent. */
  async function moveTagTo(node: TagTreeNode, isPinned = false): Promise<void> {
    if (isMoving.value || !node.value) return
    const existingNames = tagNamesInUse()
    // Prefixes are offered as parents as well as the names themselves, and the set keeps one
    // shared by several tags only once.
    const paths = new Set(existingNames.flatMap(tagPrefixes))
    // Null means that nothing was chosen, the empty string means the top level. A check for a
    // falsy value would therefore forbid moving to the top.
    let parent: string | null = null
    const isAgreed = await messageBoxConfirm('', {
      type: 'info',
      title: text('move_to_messages.title'),
      confirmButtonText: text('move_to_messages.confirm'),
      cancelButtonText: text('move_up_messages.cancel'),
      constrainHeight: true,
      messageComponent: TagMovePicker,
      messageProps: {
        tagName: node.value,
        currentParent: parentTagPath(node.value),
        candidates: [...paths].filter(
          (path) => path && !path.endsWith('/') && !isSameOrDescendantTag(path, node.value),
        ),
        pinnedNames: useRootStore().pinned_tags.map(({ name }) => unescapeHtml(name)),
        existingNames,
        // The box answers only whether the user agreed; the chosen parent reaches this method
        // through the callback.
        onChange: (chosen: string | null) => (parent = chosen),
        ...(await sizeOf(node)),
      },
    })
    if (!isAgreed || parent === null) return
    const target = movedTagPath(node.value, parent)
    // Choosing the parent that the tag already has gives the same path, so nothing is renamed or
    // tracked.
    if (isSameOrDescendantTag(target, node.value)) return
    eventTracker.track('left_nav_tag_move_to', {
      is_pin: isPinned,
      to_top: parent === '',
      depth: tagDepth(node.value),
    })
    await move(node, target, 'move_to_messages.success')
  }

  return { isMoving, renameTag, moveTagUp, moveTagTo }
}

/**
 * The memos are counted in the database, the tags below from the node as the tree holds it.
 */
const sizeOf = async (node: TagTreeNode) => ({
  memoCount: await DBUtil.getMemoCountByTagName(node.value),
  childCount: countDescendants(node),
})
