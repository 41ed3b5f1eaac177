import { expect, test } from 'vitest'
import type { MemoRecord } from '@web/data'
import { layOut, WIDE } from './walkLayout'
import { createWalkTree } from './walkTree'

const memo = (slug: string) => ({ slug, content: slug }) as MemoRecord

/** Each memo is a letter; `related` names the letters that are related to it. Without an entry the request fails. */
async function walk(related: Record<string, string>) {
  const tree = createWalkTree(memo('a'), {
    fetchRelated: ({ slug }) =>
      Promise.resolve(
        slug in related ? [...related[slug]!].map((other) => ({ memo: memo(other), similarity: 0.5 })) : null,
      ),
    random: () => 0,
  })
  await tree.expand(tree.root)
  const node = (slug: string) => tree.columns.value.flat().find((shown) => shown.memo.slug === slug)!
  return {
    tree,
    node,
    seen: () =>
      tree.columns.value
        .map((column) => column.map((shown) => shown.memo.slug).join(''))
        .join(' ')
        .trim(),
    visit: (slug: string) => tree.expand((tree.focused.value = node(slug))),
  }
}

test('no memo comes twice, also from two answers at once, and far ancestors show only the path', async () => {
  const { seen, visit } = await walk({ a: 'bbcdefg', b: 'acxy', c: 'xyz', x: 'pq', p: 'r' })
  expect(seen()).toBe('a bcdef')
  await Promise.all([visit('b'), visit('c')])
  expect(seen()).toBe('a bcdef z')
  for (const slug of 'bxp') await visit(slug)
  expect(seen()).toBe('a b xy pq r')
})

test('a deleted memo takes its subtree along, and undoing puts both back in place', async () => {
  const { tree, seen, visit } = await walk({ a: 'bcd', c: 'xy', d: 'cxz', x: '' })
  for (const slug of 'cx') await visit(slug)
  tree.remove('c')
  expect([seen(), tree.focused.value]).toEqual(['a bd', tree.root])
  await visit('d')
  expect(seen()).toBe('a bd z')
  tree.restore('c')
  await visit('c')
  expect(seen()).toBe('a bcd xy')
})

test('a failed expansion can be tried again', async () => {
  const related: Record<string, string> = { a: 'b' }
  const { node, seen, visit } = await walk(related)
  await visit('b')
  expect(node('b').expansion).toBe('failed')
  related.b = 'c'
  await visit('b')
  expect(seen()).toBe('a b c')
})

test('children stand in a column that is centred on their parent', async () => {
  const { tree, node } = await walk({ a: 'bc' })
  const boxes = layOut(tree, WIDE, () => 100)
  expect([...'abc'].map((slug) => boxes.get(node(slug)))).toEqual([
    { x: 0, y: 0, width: 340, height: 100 },
    { x: 500, y: -58, width: 260, height: 100 },
    { x: 500, y: 58, width: 260, height: 100 },
  ])
})
