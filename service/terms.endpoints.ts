import { languageOf } from '@common/texts/define'
import termsTexts from '@common/texts/terms'
import { RawAnswer } from './http/answers'
import type { Call, Endpoints } from './http/routes'

const STYLE =
  ':root{color-scheme:light dark}body{max-width:36em;margin:15vh auto;padding:0 24px;font:16px/1.8 system-ui,sans-serif}h1{font-size:20px}'

/** A page to read in a browser: whoever registers agrees to it. */
const page = (name: keyof typeof termsTexts.texts) => {
  const { title, text } = termsTexts.texts[name]
  return (call: Call) => {
    // The link names the language of the client, the request only that of the browser.
    const language = languageOf(call.fields.text('language')) ?? call.language
    return new RawAnswer({
      status: 200,
      headers: { 'content-type': 'text/html; charset=utf-8' },
      body:
        `<!doctype html><html lang="${language}"><meta name="viewport" content="width=device-width">` +
        `<title>${title[language]}</title><style>${STYLE}</style>` +
        `<main><h1>${title[language]}</h1><p>${text[language]}</p></main></html>`,
    })
  }
}

export const termsEndpoints: Endpoints = {
  bare: {
    'GET /terms': page('terms'),
    'GET /privacy': page('privacy'),
    'GET /annual-report-2025-privacy.html': page('annualReport'),
  },
}
