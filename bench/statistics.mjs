// Measures how soon the statistics page shows its figures with 100,000 memos: `npm run bench -- statistics`.
import { measurePage } from './measuredPage.mjs'

export default ({ engines, report }) => measurePage('statistics', { engines, report })
