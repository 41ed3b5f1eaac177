/** The page that becomes a PDF: its pictures are inside it, and what can't be printed is named. */
import { escapeHtmlLite } from '@web/services/text'
import { loadPicture, scaledPicture } from '../../scaledPicture'
import type { Attachment } from '../attachments'
import type { DocumentForm } from '../exportDocument'
import { renderExportHtmlPage, renderExportMemoBlock, transcriptOf } from '../page/exportPage'

/** Sharp on paper, and a tenth of a photo's bytes. */
const WIDEST_PX = 1200

/** As a `data:` address. Rejects for a file that is no picture. */
export async function printablePicture(content: Blob): Promise<string> {
  const address = URL.createObjectURL(content)
  try {
    return scaledPicture(await loadPicture(address), WIDEST_PX, 'jpeg')
  } finally {
    URL.revokeObjectURL(address)
  }
}

/** `pictures` holds those of the memos that are being added, by their paths. */
export function printForm(pictures: ReadonlyMap<string, string>): DocumentForm {
  const shown = (attachment: Attachment) =>
    pictures.has(attachment.path)
      ? `<img src="${pictures.get(attachment.path)}" alt="">`
      : `<div class="date">[${escapeHtmlLite(attachment.file.name || attachment.path)}]</div>${transcriptOf(attachment)}`
  return {
    extension: 'html',
    block: (memo) => renderExportMemoBlock(memo, memo.attachments.map(shown).join('')),
    frame: (summary) => renderExportHtmlPage(summary, { isPrint: true }),
  }
}
