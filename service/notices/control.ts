import { knownAccount, type Controls } from '../control/controls'
import { addNotice } from './notices'

export const noticeControls: Controls = {
  'POST notices': ({ backend, body }) => {
    const { email, content } = body as { email: string; content: string }
    return { id: addNotice(backend, knownAccount(backend, email).id, content) }
  },
}
