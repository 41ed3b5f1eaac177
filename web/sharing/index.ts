/** What others use of sharing and export. The sheets open by their types: "memo_share" and "share_related". */
export { default as InfoBox } from './export/InfoBox.vue'
export { default as NoSupport } from './export/NoSupport.vue'
