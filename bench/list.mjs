// Measures how long the page is held up while a list of 10,000 memos is scrolled: `npm run bench -- list`.
import { measurePage } from './measuredPage.mjs'

export default ({ engines, report }) => measurePage('list', { engines, report })
