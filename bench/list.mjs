// Measures how long the page is held up while a list is scrolled, one of 10,000 memos and one with many photos:
// `npm run bench -- list`.
import { measurePhotos } from './listPhotos.mjs'
import { measurePage } from './measuredPage.mjs'

export default async function measureLists({ engines, report }) {
  await measurePage('list', { engines, report })
  if (engines.includes('webkit')) await measurePhotos(report)
}
