/**
 * The composer's text as the content of an editable element, and back. Addresses are drawn as chips, which count
 * as long as the address whatever they show.
 *
 * A web view draws no empty last line: one line break at the very end only holds that line open. So drawing adds
 * one where it is needed, and reading drops one.
 */
import {
  getLinkLabel,
  type LinkToken,
  linksIn,
  type MemoLabels,
  tokenizeMessageText,
} from '../text/messageTokens'
import type { Span } from './sourceText'

export const CHIP = '[data-agent-composer-link]'
const SEPARATOR = '[data-agent-composer-separator]'

interface Piece {
  node: ChildNode
  text: string
}

function piecesOf(parent: Node): Piece[] {
  return [...parent.childNodes].flatMap((node): Piece | Piece[] => {
    if (node instanceof Text) return { node, text: node.data }
    if (!(node instanceof HTMLElement)) return []
    if (node.matches(CHIP)) return { node, text: node.dataset.agentComposerLink ?? '' }
    if (node.matches(SEPARATOR)) return { node, text: ' ' }
    return node.matches('br') ? { node, text: '\n' } : piecesOf(node)
  })
}

export const getEditorText = (field: HTMLElement): string =>
  piecesOf(field)
    .map(({ text }) => text)
    .join('')
    .replaceAll('\u00A0', ' ')
    .replace(/\n$/, '')

function span(className: string, text = ''): HTMLElement {
  return Object.assign(document.createElement('span'), { className, textContent: text })
}

function buildLinkElement(link: LinkToken, labels: MemoLabels): HTMLElement {
  const chip = span(`agent-composer-chip is-${link.kind}`)
  chip.setAttribute('contenteditable', 'false')
  chip.dataset.agentComposerLink = link.value
  const sign = span('agent-composer-chip-sign', '@')
  sign.setAttribute('aria-hidden', 'true')
  if (link.kind === 'external') sign.innerHTML = '<svg><use href="#icon-icon-link"/></svg>'
  chip.append(sign, span('agent-composer-chip-label', getLinkLabel(link, labels)))
  return chip
}

function buildSeparatorElement(): HTMLElement {
  const separator = span('', '\u00A0')
  separator.setAttribute('contenteditable', 'false')
  separator.setAttribute('aria-hidden', 'true')
  separator.dataset.agentComposerSeparator = ''
  return separator
}

export function renderEditorContent(field: HTMLElement, text: string, labels: MemoLabels): void {
  const nodes = tokenizeMessageText(text).flatMap((token, place, tokens): (Node | string)[] => {
    if (token.type === 'link') return [buildLinkElement(token, labels)]
    const before = tokens[place - 1]
    const followsMemo = before?.type === 'link' && before.kind === 'memo' && token.value.startsWith(' ')
    return (followsMemo ? [buildSeparatorElement(), token.value.slice(1)] : [token.value]).filter(Boolean)
  })
  // Behind a chip the caret needs the break too, to have a place to stand.
  const needsBreak = text.endsWith('\n') || nodes.at(-1) instanceof Node
  field.replaceChildren(...nodes, ...(needsBreak ? [document.createElement('br')] : []))
}

const chipsOf = (field: HTMLElement) => [...field.querySelectorAll<HTMLElement>(CHIP)]

export function showsText(field: HTMLElement, text: string): boolean {
  const drawn = chipsOf(field).map(({ dataset }) => dataset.agentComposerLink)
  const wanted = linksIn(text).map(({ value }) => value)
  return text ? getEditorText(field) === text && drawn.join('|') === wanted.join('|') : !field.hasChildNodes()
}

/** Touches the labels alone, so that the caret and a word that is being composed stay as they are. */
export function refreshLinkLabels(field: HTMLElement, labels: MemoLabels): void {
  for (const { dataset, lastChild } of chipsOf(field)) {
    const [link] = linksIn(dataset.agentComposerLink ?? '')
    const label = link && getLinkLabel(link, labels)
    if (label && lastChild && lastChild.textContent !== label) lastChild.textContent = label
  }
}

/** Where a place in the field lies in the text. */
export function offsetOf(field: HTMLElement, container: Node, offset: number): number {
  const place = document.createRange()
  place.setStart(container, offset)
  let passed = 0
  for (const { node, text } of piecesOf(field)) {
    if (node.contains(container))
      return passed + (node instanceof Text || offset === 0 ? offset : text.length)
    if (place.comparePoint(node, 0) > 0) break
    passed += text.length
  }
  return passed
}

function rangeIn(field: HTMLElement): Range | null {
  const selection = getSelection()
  const range = selection?.rangeCount ? selection.getRangeAt(0) : null
  return range && field.contains(range.commonAncestorContainer) ? range : null
}

/** What is selected in the field; null while the selection lies elsewhere. */
export function selectionIn(field: HTMLElement): Span | null {
  const range = rangeIn(field)
  if (!range) return null
  const { length } = getEditorText(field)
  return {
    start: Math.min(length, offsetOf(field, range.startContainer, range.startOffset)),
    end: Math.min(length, offsetOf(field, range.endContainer, range.endOffset)),
  }
}

/** A click or an arrow key can put it there, and what is typed then goes nowhere. */
export const isCaretInChip = (): boolean =>
  Boolean(getSelection()?.anchorNode?.parentElement?.closest(`${CHIP}, ${SEPARATOR}`))

export function setCaretOffset(field: HTMLElement, offset: number): void {
  const range = document.createRange()
  range.setStart(field, field.childNodes.length)
  let left = Math.max(0, offset)
  for (const { node, text } of piecesOf(field)) {
    // Between a chip and a text the caret goes into the text, where an input method can work.
    if (left < text.length || (node instanceof Text && left === text.length)) {
      if (node instanceof Text) range.setStart(node, left)
      else if (left < text.length / 2) range.setStartBefore(node)
      else range.setStartAfter(node)
      break
    }
    left -= text.length
  }
  getSelection()?.collapse(range.startContainer, range.startOffset)
}

/** Where the caret is drawn; nothing where the web view cannot say, on an empty line for instance. */
export function caretRectIn(field: HTMLElement): DOMRect | undefined {
  const range = rangeIn(field)?.cloneRange()
  range?.collapse(false)
  const rect = range?.getBoundingClientRect?.()
  return rect?.width || rect?.height ? rect : undefined
}
