// Measures a search among 100,000 memos, from Enter to the painted results, and the first one after a start, which has to
// read all texts: `npm run bench -- search`.
import { measurePage } from './measuredPage.mjs'

export default ({ engines, report }) => measurePage('search', { engines, report })
