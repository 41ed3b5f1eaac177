/**
 * How a feature joins the client. Each feature folder has one `feature.ts` whose default export says
 * what it brings; the page start finds these files by their name. The shell never names a feature.
 */
import type { Component } from 'vue'
import type { RouteRecordRaw } from 'vue-router'
import type { MainEnvelopes } from '@common/host/messages'
import type { HotkeyAction } from '@common/hotkeys'

/** A place in the frame that a feature may fill. Features add names here by declaration merging. */
export interface Places {
  'home.sidebar': object
  'home.main': object
  'home.header': object
  /** Drawn once per page, above everything: listeners without a place of their own. */
  'page.overlay': object
}

export type PlaceName = keyof Places

export interface SheetDefinition {
  /** The name by which the sheet is opened. */
  type: string
  component: Component
}

export type HostMessageHandlers = {
  [Type in keyof MainEnvelopes]?: (data: MainEnvelopes[Type] | undefined) => unknown
}

export interface Feature {
  routes?: RouteRecordRaw[]
  sheets?: SheetDefinition[]
  /** Components by the place they fill. Several may share a place; a lower order stands first. */
  places?: Partial<Record<PlaceName, { component: Component; order?: number }>>
  /** What the home page does when the keys of an action are pressed. */
  hotkeys?: Partial<Record<HotkeyAction, () => void>>
  /** What the main window does with messages of the host, by their type. */
  hostMessages?: HostMessageHandlers
  /** Runs once, after the store and before the first component. */
  start?: () => void
}

// A function declaration, because features import this file while it is still gathering them.
export function defineFeature(feature: Feature): Feature {
  return feature
}

const found = import.meta.glob<Feature>('../*/feature.ts', { eager: true, import: 'default' })

export const features: readonly Feature[] = Object.values(found)

export function componentsAt(place: PlaceName): Component[] {
  return features
    .flatMap((feature) => feature.places?.[place] ?? [])
    .sort((a, b) => (a.order ?? 0) - (b.order ?? 0))
    .map(({ component }) => component)
}
