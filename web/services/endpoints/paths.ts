import { servicePath } from '../api/addresses'

export const LATEST_VERSION_PATH = '/electron/latest'
export const MEMORIES_PATH = '/memories'
export const MEMORIES_COLDSTART_PATH = '/memories/coldstart'
export const MEMORIES_DOCS_PATH = '/memories/docs'
/** Of a stream, whose paths begin without a slash. */
export const MEMORIES_CHAT_PATH = 'memories/chat'
export const memoryPath = (id: string | number): string => servicePath`/memories/${id}`
