// Measures a frame of the cognitive map with 100,000 dots: `npm run bench -- map`.
import { measurePage } from './measuredPage.mjs'

export default ({ engines, report }) => measurePage('map', { engines, report })
