/** Cards of every kind: /memo/samples/index.html. With `?many=2000` as many cards as that, to look at speed. */
import { startSamplePage } from '@web/shell/samplePage'
import MemoSamples from './MemoSamples.vue'

void startSamplePage(MemoSamples)
