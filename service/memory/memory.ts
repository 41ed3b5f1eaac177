import type { MemoryDocs } from '@common/memory'
import type { Backend } from '../backend'
import { readDocument, writeDocument } from '../storage/documents'

/** The two documents as the user last left them. Null until an extraction has finished. */
export const readMemoryDocs = (backend: Backend, account: number): MemoryDocs | null =>
  readDocument<MemoryDocs>(backend, account, 'memory-docs')?.value ?? null

export const writeMemoryDocs = (backend: Backend, account: number, docs: MemoryDocs): void =>
  writeDocument(backend, account, 'memory-docs', docs)
