/**
 * The web page of an export. The import reads it back, so the classes "memo", "time", "content", "files" and
 * "audio-player", their nesting, the form of the time and all attributes named "data-…" must stay as they are.
 */
import { ADDRESS } from '@common/memos/webAddresses'
import { harmlessMarkup } from '@web/content/text/harmlessMarkup'
import wordMark from '@web/icons/logo.svg?raw'
import { escapeHtmlLite as escape, unescapeHtml } from '@web/services/text'
import { addressOf, type Attachment } from '../attachments'
import type { DocumentForm, ExportSummary } from '../exportDocument'
import type { ExportedMemo } from '../memoSource'
import pageStyle from './page.css?raw'
import pageScript from './pageScript.js?raw'

/** Beside the page it is called otherwise. By its name a live photo knows its film, and a recording is found again. */
const nameOf = ({ file }: Attachment) => (file.name ? ` data-name="${escape(file.name)}"` : '')

/** Readers of the page know pictures and recordings alone. Its script makes players and links of the others. */
const picture = (attachment: Attachment) =>
  `<img src="${addressOf(attachment)}" alt="memo image" loading="lazy"${nameOf(attachment)}` +
  (attachment.kind === 'image' ? '' : ` data-kind="${attachment.kind}"`) +
  (attachment.file.type === 'live_photo' ? ' data-type="live_photo">' : '>')

export const transcriptOf = ({ file }: Attachment) =>
  file.content ? `<div class="audio-player__content">${escape(String(file.content))}</div>` : ''

const recording = (attachment: Attachment) =>
  `<div class="audio-player"><audio controls preload="none" src="${addressOf(attachment)}"${nameOf(attachment)}>` +
  `Your browser does not support the audio element.</audio>${transcriptOf(attachment)}</div>`

const filesOf = (attachments: readonly Attachment[]) =>
  [
    ...attachments.filter(({ kind }) => kind !== 'audio').map(picture),
    ...attachments.filter(({ kind }) => kind === 'audio').map(recording),
  ].join('')

export function renderExportMemoBlock(memo: ExportedMemo, files = filesOf(memo.attachments)): string {
  const tags = escape(JSON.stringify(memo.tags.map(unescapeHtml)))
  return (
    `<div class="memo" data-slug="${escape(memo.slug)}" data-created="${memo.created_at_long}" data-edited="${memo.edited_at_long}" data-tags="${tags}">` +
    `<div class="time">${escape(memo.created_at)}</div>` +
    `<div class="content">${harmlessMarkup(memo.content)}</div><div class="files">${files}</div></div>\n`
  )
}

const select = (name: string, label: string, values: readonly string[]) =>
  `<select name="${name}" aria-label="${label}"><option value="">${label}</option>` +
  `${values.map((value) => `<option value="${escape(value)}">${escape(value)}</option>`).join('')}</select>`

/** What stands before the memos, and what after them. A page to be printed has neither filters nor script. */
export function renderExportHtmlPage(
  { userName, date, total, months, tags }: ExportSummary,
  { isPrint = false } = {},
): [string, string] {
  // Should anything ever slip through with a memo, it still can't run.
  const nonce = crypto.getRandomValues(new Uint32Array(4)).join('')
  const filters = `<div class="filters">${select('date', '选择年月', months)}${select('tag', '选择标签', tags.map(unescapeHtml))}<button type="button">筛选</button></div>`
  const head = `<!doctype html>
<html lang="zh">
<head>
<meta http-equiv="Content-Type" content="text/html; charset=utf-8">
<meta http-equiv="Content-Security-Policy" content="script-src 'nonce-${nonce}'; object-src 'none'; base-uri 'none'; form-action 'none'">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>kovra · 青简笔记</title>
<style>
${pageStyle}</style>
</head>
<body${isPrint ? ' class="print"' : ''}>
<header>
<div class="logo">${wordMark.replace('<svg', '<svg width="96" height="31" role="img" aria-label="kovra"')}</div>
<div class="top"><div class="user"><div class="name">@${escape(userName)}</div><div class="date">于 ${date} 导出 ${total} 条 MEMO</div></div>
${isPrint ? '' : filters}</div>
</header>
<div class="memos">
`
  const script = isPrint
    ? ''
    : `<script nonce="${nonce}">\nconst ADDRESS = ${JSON.stringify(ADDRESS)}\n${pageScript}</script>\n`
  return [head, `</div>\n${script}</body>\n</html>\n`]
}

export const htmlForm: DocumentForm = {
  extension: 'html',
  block: (memo) => renderExportMemoBlock(memo),
  frame: renderExportHtmlPage,
}
