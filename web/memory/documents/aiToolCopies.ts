/** The memory in the forms that other AI tools take. */
import type { MemoryDocs } from '@common/memory'

/**
 * Makes a text safe inside the single quotes of `echo -e '…'`. It comes from memos, which others can write too, and
 * is pasted into a terminal: a control character there is a key press, and could end the quotation.
 */
const escapeForShellAppend = (text: string): string =>
  text
    .replace(/\r\n?/g, '\n')
    .replace(/[^\P{Cc}\n\t]/gu, '')
    .replaceAll('\\', '\\\\')
    .replaceAll('\n', '\\n')
    .replaceAll('\t', '\\t')
    .replaceAll("'", "'\\''")
    // The command would take this for an option of its own.
    .replace(/^-(?=[neE]+$)/, '\\x2d')

const append = (text: string, file: string) => `echo -e '${escapeForShellAppend(text)}' >> ${file}`
const both = ({ user_md, memory_md }: MemoryDocs) => `${user_md}\n\n${memory_md}`

export interface AiTool {
  /** For usage events. */
  id: string
  /** How its texts begin. */
  key: string
  /** Without one, its label is among the texts. */
  name?: string
  /** `request` asks a chat to remember what follows. */
  copyOf: (docs: MemoryDocs, request: string) => string
}

const forChat: AiTool['copyOf'] = (docs, request) => `${request}\n\n${both(docs)}`

export const AI_TOOLS: readonly AiTool[] = [
  {
    id: 'claude_code',
    key: 'claudeCode',
    name: 'Claude Code',
    copyOf: (docs) => append(both(docs), '~/.claude/Claude.md'),
  },
  {
    id: 'openclaw',
    key: 'openClaw',
    name: 'OpenClaw',
    copyOf: ({ user_md, memory_md }) =>
      `${append(user_md, '~/.openclaw/workspace/USER.md')} && ${append(memory_md, '~/.openclaw/workspace/MEMORY.md')}`,
  },
  {
    id: 'cursor_cline',
    key: 'cursor',
    name: 'Cursor / Cline',
    copyOf: (docs) =>
      `cd path-to-your-project # enter your project folder\n${append(both(docs), 'AGENTS.md')}`,
  },
  { id: 'gemini', key: 'gemini', name: 'Gemini', copyOf: forChat },
  { id: 'chatgpt_kimi', key: 'chatgpt', name: 'ChatGPT / Kimi', copyOf: forChat },
  { id: 'universal_agent', key: 'genericAgent', copyOf: both },
]
