// Measures what a key costs in the editor, with real keys: `npm run bench -- editor`.
import { measurePage } from './measuredPage.mjs'

const TYPED = 'Words of a few letters each, written as fast as people do, until the end.'

export default ({ engines, report }) =>
  measurePage('editor', { engines, report, requests: { '/type': (view) => view.type(TYPED) } })
