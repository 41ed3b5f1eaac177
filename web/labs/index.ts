/** Pieces of a page under "/labs/", for the features that bring one. */
export { default as ActionRow } from './frame/ActionRow.vue'
export { default as MetaText } from './frame/MetaText.vue'
