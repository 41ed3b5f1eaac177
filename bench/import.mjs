// Measures the import of 100,000 rows into the local database: `npm run bench -- import`.
import { measurePage } from './measuredPage.mjs'

export default ({ engines, report }) => measurePage('import', { engines, report })
