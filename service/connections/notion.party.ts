import { randomText } from '../random'
import type { Party } from '../simulation/outside'
import { putTicket } from '../storage/tickets'

/** What a user lets us see of Notion. */
export interface NotionWorkspace {
  workspace_name: string
  databases: { id: string; name: string }[]
}

const CODE_SECONDS = 10 * 60

export const notionParty: Party = {
  name: 'notion',
  states: {
    /** The user has agreed there. Answers the code with which Notion sends them back. */
    confirmed({ backend, move: { workspace_name = 'Workspace', databases = [] } }) {
      const code = randomText(backend, 12)
      putTicket(backend, 'notion-code', code, { workspace_name, databases }, CODE_SECONDS)
      return { code }
    },
  },
}
