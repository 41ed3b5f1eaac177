/** The small pieces of a list's top line that no view draws: /lists/samples/index.html. */
import { startSamplePage } from '@web/shell/samplePage'
import HeaderSamples from './HeaderSamples.vue'

void startSamplePage(HeaderSamples)
