import { chromium } from 'playwright-core'

/** The browser without its own window around the page, which each new profile would build anew. */
export const launchChromium = () =>
  chromium.launch({ executablePath: '/usr/bin/chromium-headless-shell', args: ['--no-sandbox'] })
