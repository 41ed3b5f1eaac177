// Measures the export of 100,000 memos into an archive: `npm run bench -- export`.
import { measurePage } from './measuredPage.mjs'

export default ({ engines, report }) => measurePage('export', { engines, report })
