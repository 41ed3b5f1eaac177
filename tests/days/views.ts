/**
 * No view needs a reload: what a user reads in a page that has lived through a day, they read in a page loaded anew. The
 * sidebar is compared, and the memos of each address that the day led to.
 */
import type { UserPage } from './engine'
import type { FoundFault } from './findFaults'

/** What stood at an address. */
export interface ShownView {
  address: string
  lines: string[]
  /** The memos in which somebody wrote there. Their cards are left alone until they are closed. */
  written: string[]
}

/** Each costs a second, and more are rarely of another kind. */
const MOST_VIEWS = 4
/** A view has come to rest when it reads the same for so long. Lists are read anew up to 400 ms after a change. */
const REST_MS = 700
/** How long a page that was loaded anew may take to show the same. */
const PATIENCE_MS = 8000

/** Reads the view that is open, and then the last ones of those that were open before. */
export async function readViews(page: UserPage, visited: readonly string[]): Promise<ShownView[]> {
  // Cards read differently under the pointer. This is below all that stands in the sidebar.
  await page.point(100, 3000)
  const open = await page.run(() => location.hash)
  await leaveNewMemos(page, open)
  const addresses = new Set([open, ...visited.toReversed()].filter(showsMemos))
  const views: ShownView[] = []
  for (const address of [...addresses].slice(0, MOST_VIEWS))
    views.push(await page.run(readAtRest, address, REST_MS, PATIENCE_MS, null))
  // The review shows one memo. It stays while somebody writes in it, and a page that is loaded anew may show another.
  return views.filter(({ address, written }) => !written.length || !address.includes('source=notify'))
}

/**
 * A new memo stays on top of the list in which it was written until its user leaves that. In another order, or in a list
 * where it doesn't belong, a page that is loaded anew has it elsewhere.
 */
async function leaveNewMemos(page: UserPage, open: string): Promise<void> {
  const isNewestFirst = await page.run(() => !localStorage.getItem('sortCondition')?.includes('Asc'))
  if (!showsMemos(open) || (isNewestFirst && open === '#/mine')) return
  await page.run(async () => {
    const { hash } = location
    location.hash = '#/mine?source=recycle'
    while (document.querySelector('.memo-list-editor'))
      await new Promise((resolve) => setTimeout(resolve, 50))
    location.hash = hash
  })
}

/** Looks at the same views once more, in a page that was loaded anew. */
export async function findStaleViews(page: UserPage, views: readonly ShownView[]): Promise<FoundFault[]> {
  const faults: FoundFault[] = []
  for (const view of views) {
    const { lines } = await page.run(readAtRest, view.address, REST_MS, PATIENCE_MS, view)
    const difference = describeDifference(view.lines, lines)
    if (difference) faults.push({ kind: 'stale', what: `${view.address} ${difference}` })
  }
  return faults
}

/**
 * What lies over the home page has no address of its own, and other pages show no memos. AI search is asked anew with each
 * page, and answers for that moment.
 */
const showsMemos = (address: string) => /^#\/mine(\?(?!.*tab=rarode)|$)/.test(address)

function describeDifference(shown: readonly string[], expected: readonly string[]): string | null {
  const place = expected.findIndex((line, index) => line !== shown[index])
  if (place < 0 && shown.length === expected.length) return null
  const wrong = surplusOf(shown, expected)
  const missing = surplusOf(expected, shown)
  if (!wrong.length && !missing.length)
    return `has "${shown[place]}" where a page that is loaded anew has "${expected[place]}"`
  const quote = (lines: string[]) => (lines.length ? `"${lines.join(' / ')}"` : 'nothing')
  return `shows ${quote(wrong)} where a page that is loaded anew shows ${quote(missing)}`
}

/** The lines that the others lack. */
function surplusOf(lines: readonly string[], others: readonly string[]): string[] {
  const rest = [...others]
  return lines.filter((line) => {
    const index = rest.indexOf(line)
    if (index >= 0) rest.splice(index, 1)
    return index < 0
  })
}

/**
 * Runs in the page: goes to an address and answers what a user reads there. It waits until that is what `wanted` says, or
 * else until the view has come to rest.
 */
async function readAtRest(
  address: string,
  rest: number,
  patience: number,
  wanted: ShownView | null,
): Promise<ShownView> {
  const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
  const nameOf = (element: HTMLElement) => element.getAttribute('aria-label') ?? ''
  if (location.hash !== address) location.hash = address

  function read(): ShownView {
    // The memo types are folded at first.
    all('.memo-types-toggle[aria-expanded=false]').forEach((toggle) => toggle.click())
    const numbers = all('.counter, .memo-type').map(({ innerText }) => innerText.replace(/\s+/g, ' '))
    const tags = all('.tag-row').map(nameOf)
    const days = all('.heat-day[aria-disabled=false]').map(nameOf)

    const written = wanted?.written ?? all('main .is-editing[data-slug]').map(({ dataset }) => dataset.slug!)
    // A memo in which somebody writes keeps its place, also when it is pinned now or no longer. That decides which pinned
    // ones stand above the list.
    const isLeftOut = ({ dataset, innerText }: HTMLElement) =>
      written.includes(dataset.slug!) || (written.length > 0 && innerText.startsWith('置顶'))
    // A sheet that is open over the page goes with it.
    const editors = all('main .memo-list-editor, main [role=dialog]')
    const leftOut = [...editors, ...all('main [data-slug]').filter(isLeftOut)]
    let text = all('main')[0]?.innerText ?? ''
    for (const { innerText } of leftOut) text = text.replace(innerText, () => '')
    const main = text
      .split('\n')
      // Minutes pass between the two pages, and a long memo stays unfolded until the page is left. So does the block of
      // pinned memos while somebody writes in one, with its button.
      .map((line) => line.replace(/刚刚|\d+ ?(秒|分钟|小时)前|^(展开|收起|更多)$/g, '').trim())
      .filter(Boolean)
    return { address, lines: [...numbers, ...tags, ...days, ...main], written }
  }

  /** What is just unfolding has no text yet, and on a busy machine that takes long. */
  const isMoving = () => document.getAnimations().some((motion) => motion instanceof CSSTransition)
  const isAlike = (one: ShownView, other: ShownView) => one.lines.join('\n') === other.lines.join('\n')
  const startedAt = Date.now()
  let changedAt = startedAt
  let view = read()
  for (;;) {
    await new Promise((resolve) => setTimeout(resolve, 50))
    const now = read()
    if (!isAlike(now, view) || isMoving() || all('main :is([aria-busy=true], .spinner)').length)
      changedAt = Date.now()
    view = now
    const isDone = wanted ? isAlike(view, wanted) : Date.now() - changedAt > rest
    if (isDone || Date.now() - startedAt > patience) return view
  }
}
