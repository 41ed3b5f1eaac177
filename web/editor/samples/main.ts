/** The editor alone: /editor/samples/index.html */
import { startSamplePage } from '@web/shell/samplePage'
import EditorSamples from './EditorSamples.vue'

void startSamplePage(EditorSamples)
