/** The styles of a card, in the order of the strip. The numbers are stored, so they stay. */
import type { Component } from 'vue'
import Blanc from './styles/Blanc.vue'
import Bloom from './styles/Bloom.vue'
import Dateline from './styles/Dateline.vue'
import Folio from './styles/Folio.vue'
import Gleam from './styles/Gleam.vue'
import Jotter from './styles/Jotter.vue'
import Noir from './styles/Noir.vue'
import Notes from './styles/Notes.vue'
import Stub from './styles/Stub.vue'
import Sumi from './styles/Sumi.vue'
import Vellum from './styles/Vellum.vue'
import Worn from './styles/Worn.vue'

export interface CardStyle {
  number: number
  /** Draws what stands around the memo. It takes the `CardFacts` as `card`, and the memo in its slot. */
  design: Component
  paper: string
  ink: string
  link: string
  /** Behind a tag, and the tag's own colour where that is not the one of links. */
  chip: string
  chipInk?: string
  mark: string
  isLimited?: boolean
  /** It tells which of all memos this one is. */
  isNumbered?: boolean
}

const LIGHT = { ink: '#454545', link: '#5783f7', chip: '#eff3fd', mark: '#f5ffa4' }

// prettier-ignore
export const CARD_STYLES: readonly CardStyle[] = [
  { number: 11, design: Dateline, isLimited: true, paper: '#ecd896', ink: '#b1731c', link: '#b1731c', chip: '#e7cc76', mark: '#f6ebc2' },
  { number: 12, design: Stub, isLimited: true, paper: 'transparent', ink: '#2e2e2e', link: '#5a651f', chip: '#0000001a', mark: '#dde3b4' },
  { number: 13, design: Jotter, isLimited: true, paper: '#eeeae3', ink: '#323232', link: '#6b6b00', chip: '#6b6b0017', mark: '#e6e2ae' },
  { number: 14, design: Notes, isLimited: true, paper: '#fbf6ef', ink: '#4c4c4c', link: '#e4af0a', chip: '#faedc3', chipInk: '#a27d09', mark: '#fde9a0' },
  { number: 1, design: Blanc, paper: '#fff', ...LIGHT },
  { number: 2, design: Vellum, paper: '#fff', ...LIGHT },
  { number: 3, design: Sumi, paper: '#202020', ink: '#d9d9d9', link: '#2b88d8', chip: '#3a4359', mark: '#595947' },
  { number: 4, design: Folio, isNumbered: true, paper: 'linear-gradient(163.87deg, #f1f0e9, #edece4)', ink: '#141817', link: '#141817', chip: '#141817', chipInk: '#fff', mark: '#e0d7c9' },
  { number: 5, design: Bloom, paper: '#d5f0e4', ...LIGHT },
  { number: 6, design: Noir, paper: '#202020', ink: '#e4ddb3', link: '#e4ddb3', chip: '#e4ddb3', chipInk: '#202020', mark: '#5b5e3c' },
  { number: 7, design: Worn, paper: '#fffcf7', ink: '#563a17', link: '#563a17', chip: '#d0cdc8', chipInk: '#fff', mark: '#dad4c1' },
  { number: 8, design: Gleam, isNumbered: true, paper: 'linear-gradient(#f4ebeb, #ebf3f4)', ink: '#323232', link: '#323232', chip: '#0000000d', mark: '#0000000d' },
]

export const cardStyleOf = (number: number): CardStyle =>
  CARD_STYLES.find((style) => style.number === number) ?? cardStyleOf(1)
