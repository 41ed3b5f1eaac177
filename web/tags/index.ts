/**
 * What can be done with tags, for views that show one. Paths are those that users read: "R&D". The selection in
 * the root store holds them like that too, and the data layer takes them as they are.
 */
export { useRenamedTags } from './changes/followRenamed'
export { isTagPinned, pinTag, unpinTag } from './changes/pinning'
export { useTagDelete } from './changes/useTagDelete'
export { editTag } from './editing/editTag'
export { default as TagFilter } from './filter/TagFilter.vue'
export { renamedPaths } from './renamedPaths'
