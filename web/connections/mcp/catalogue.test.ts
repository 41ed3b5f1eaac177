/*
 * Pins down how programs are recognised, how authorisations are grouped, and how tokens and
 * addresses are cut for display.
 */
import { expect, test, vi } from 'vitest'
import { groupClients, matchMcpApp } from './catalogue'
import { formatTokenSuffix, splitAtAddresses } from './formats'

// Texts come back as their keys, so no expected name depends on a language.
vi.mock('../shared', () => ({ say: (key: string) => key }))
vi.mock('@web/services/page/helpSite', () => ({ outsideAddress: () => undefined }))

// 'DoubaoWork 2' is turned away by the lookahead of the doubao entry and falls to a later one,
// while the hyphen in 'doubao-work' lets doubao match.
test.each([
  [{ client_name: 'Claude' }, 'claude'],
  [{ client_name: 'Claude Code' }, 'Claude Code'],
  [{ client_name: 'DoubaoWork 2' }, 'doubaowork'],
  [{ client_name: 'doubao-work' }, 'doubao'],
  [{ redirect_uris: ['workbuddy://back'] }, 'workbuddy'],
  [{ client_name: 'Mine' }, undefined],
])('the program %o is recognised as %s', (client, known) => {
  const app = matchMcpApp(client)
  expect(app?.key ?? app?.name).toBe(known)
})

test('authorisations stand with their program, the newest first', () => {
  // 'a' has only authorized_at, which then counts. Both Codex names share a group, and its newest
  // member, from March, puts it ahead of 'b'.
  const groups = groupClients([
    { client_id: 'a', client_name: 'Codex', authorized_at: '2025-01-01 10:00:00' },
    { client_id: 'b', last_authorized_at: '2025-02-01 10:00:00' },
    { client_id: 'c', client_name: 'codex cli', last_authorized_at: '2025-03-01 10:00:00' },
  ])
  expect(groups.map(({ name, clients }) => [name, clients.map(({ client_id }) => client_id).join()])).toEqual(
    [
      ['Codex', 'c,a'],
      ['b', 'b'],
    ],
  )
})

test('a token shows its beginning, and a step its addresses as links', () => {
  expect(['kovra_abcdef', 'abcdef', ''].map(formatTokenSuffix)).toEqual(['kovra_abcd****', 'abcd****', ''])
  expect(splitAtAddresses('Open example.com/apps now').map(({ href }) => href)).toEqual([
    undefined,
    'https://example.com/apps',
    undefined,
  ])
})
