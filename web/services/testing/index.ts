/** Clients without a browser: simulated time, and storage, locks and channels that windows share. */
export { SimulatedBrowser, testConfiguration, type SimulatedWindow } from './simulatedBrowser'
export { SimulatedClock } from './simulatedClock'
export { createScriptedHost } from './scriptedHost'
export { createTestPage, type TestPage } from './testPage'
export { ScriptedService, testAuth, type ScriptedAnswer } from './scriptedService'
