/** The colours of the live map and of the poster. */

/** `t` is the height of a band or of a peak, from 0 to 1. */
type ByHeight<Value> = (t: number) => Value

/**
 * A complete set of colours for the live map. Tone and strength are kept apart for lines, halos
 * and grid, so a scheme can change one and keep the other; the label fields carry their alpha
 * inside the string. No field is optional, so a scheme spreads darkMap or lightMap and names what
 * differs.
 */
export interface MapPalette {
  contourColor: string
  contourAlpha: ByHeight<number>
  /**
   * At each height this lies above contourAlpha in every palette below, so the two formulas belong
   * together when one changes.
   */
  contourFlatAlpha: ByHeight<number>
  contourHighlightAlpha: number
  contourHighlightHaloAlpha: number
  twinkleColor: string
  pointColor: string
  glowColor: string
  glowOpacity: number
  /** It adds its light to what lies below. */
  glowAdditive: boolean
  haloHoverColor: string
  haloHoverOpacity: number
  haloActiveColor: string
  haloActiveOpacity: number
  fireflyColor: string
  fireflyAdditive: boolean
  leaderColor: string
  leaderAlpha: number
  labelColor: string
  labelShadow: string
  gridColor: string
  gridOpacity: number
  /**
   * In each scheme this repeats the bg of the card and the first swatch, so a new background goes
   * into all three.
   */
  fallbackBackground: string
}

/**
 * Colours of the poster, with any alpha already inside the string. Few schemes set the optional
 * fields: contourGradient and contourRoundJoin come from topo, peakShadow from white and vintage,
 * vignetteColor from poster. A reader has to cope with their absence.
 */
export interface CardPalette {
  bg: string
  gridLine: string
  gridCross: string
  contourGradient?: { lite: ByHeight<string>; dark: ByHeight<string> }
  contourStroke: ByHeight<string>
  contourWidth: ByHeight<number>
  contourRoundJoin?: true
  dotCurrent: string
  dotOther: string
  peakFill: ByHeight<string>
  peakLabelFill: string
  headingInk: string
  ruleInk: string
  titleInk: string
  statsInk: string
  footerInk: string
  footerSep: string
  frameOuter: string
  frameInner: string
  frameInnerWidth: number
  peakShadow?: { color: string; blur: number }
  vignetteColor?: string
}

/**
 * One style under one id, for poster and live map together. Both palettes are required even where
 * mapEnabled is false, so mapPaletteFor has an answer for those ids too. A missing mapEnabled
 * counts as true.
 */
export interface ColorScheme {
  id: string
  /** The tone of the controls that are drawn over it. */
  chrome: 'dark' | 'light'
  /** False for a style of the poster only. */
  mapEnabled?: boolean
  /** Background and ink. */
  swatch: [string, string]
  card: CardPalette
  map: MapPalette
}

/**
 * The base that the schemes with dark chrome build on, and the default fallback of mapPaletteFor.
 * A change here reaches each of them that does not override the field.
 */
const darkMap: MapPalette = {
  contourColor: '#ffffff',
  contourAlpha: (t) => 0.16 + 0.4 * t,
  contourFlatAlpha: (t) => 0.22 + 0.48 * t,
  contourHighlightAlpha: 0.9,
  contourHighlightHaloAlpha: 0.3,
  twinkleColor: '#ffffff',
  pointColor: '#d9d9d3',
  glowColor: '#ffe6aa',
  glowOpacity: 0.85,
  glowAdditive: true,
  haloHoverColor: '#ffffff',
  haloHoverOpacity: 0.8,
  haloActiveColor: '#ffe6aa',
  haloActiveOpacity: 0.95,
  fireflyColor: '#ffefc2',
  fireflyAdditive: true,
  leaderColor: '#ffffff',
  leaderAlpha: 0.3,
  labelColor: 'rgba(255,255,255,0.92)',
  labelShadow: 'rgba(0,0,0,0.6)',
  gridColor: '#ffffff',
  gridOpacity: 0.13,
  fallbackBackground: '#1a1a1a',
}

/**
 * Glow and fireflies do not add light here: on a background near white, added light would have
 * almost no room left to show.
 */
const lightMap: MapPalette = {
  contourColor: '#1e1e1e',
  contourAlpha: (t) => 0.12 + 0.26 * t,
  contourFlatAlpha: (t) => 0.16 + 0.32 * t,
  contourHighlightAlpha: 0.55,
  contourHighlightHaloAlpha: 0.2,
  twinkleColor: '#505050',
  pointColor: '#6b6b66',
  glowColor: '#ff9a3c',
  glowOpacity: 0.55,
  glowAdditive: false,
  haloHoverColor: '#3c3c3c',
  haloHoverOpacity: 0.6,
  haloActiveColor: '#c86414',
  haloActiveOpacity: 0.9,
  fireflyColor: '#ff8c28',
  fireflyAdditive: false,
  leaderColor: '#1e1e1e',
  leaderAlpha: 0.26,
  labelColor: 'rgba(32,32,32,0.9)',
  labelShadow: 'rgba(255,255,255,0.7)',
  gridColor: '#000000',
  gridOpacity: 0.1,
  fallbackBackground: '#fafafa',
}

/** The map without a scheme. What is on screen is dark in both themes. */
export const mapThemes = { dark: darkMap, light: lightMap }

/**
 * Fixes the channels first and takes the alpha later: ink('40, 35, 30')(0.5) gives 'rgba(40, 35,
 * 30, 0.5)'. The alpha is not clamped, so a formula over t has to stay between 0 and 1 at both
 * ends.
 */
const ink = (channels: string) => (alpha: number) => `rgba(${channels}, ${alpha})`
const white = ink('255, 255, 255')
const black = ink('0, 0, 0')
const sepia = ink('40, 35, 30')
const sage = ink('160, 185, 180')
const cream = ink('252, 229, 219')
const coral = ink('238, 160, 145')

/** The poster in white ink. The schemes that share the ink say only where they differ. */
const whiteInk: Omit<CardPalette, 'bg'> = {
  gridLine: white(0.025),
  gridCross: white(0.045),
  // The alpha grows from 0.28 to 0.7 with the height and the width below from 0.8 to 1.8, so high
  // contours stand out in two ways.
  contourStroke: (t) => white(0.28 + 0.42 * t),
  contourWidth: (t) => 0.8 + t,
  dotCurrent: white(0.5),
  dotOther: white(0.1),
  peakFill: (t) => white(0.55 + 0.35 * t),
  peakLabelFill: white(0.95),
  headingInk: '#e8e8e8',
  ruleInk: white(0.2),
  titleInk: 'rgba(220, 220, 220, 0.9)',
  statsInk: 'rgba(180, 180, 180, 0.5)',
  footerInk: '#e8e8e8',
  footerSep: 'rgba(200, 200, 200, 0.4)',
  frameOuter: white(0.2),
  frameInner: white(0.2),
  frameInnerWidth: 1.5,
}

/**
 * In an entry that spreads a base, the spread comes first and its own fields after it, since the
 * later value wins. whiteInk has no bg, so the type check asks each scheme for one. Ids have to be
 * unique, as getColorScheme returns the first match, and mapSchemes keeps this order.
 */
export const colorSchemes: ColorScheme[] = [
  {
    id: 'topo',
    chrome: 'dark',
    swatch: ['#1a1a1a', '#ffffff'],
    card: {
      ...whiteInk,
      bg: '#1a1a1a',
      contourGradient: {
        // The same formula as contourStroke in whiteInk, so the two change together. It ends at
        // 0.7, while the dark side ends at 0.08.
        lite: (t) => white(0.28 + 0.42 * t),
        dark: (t) => white(0.02 + 0.06 * t),
      },
      contourRoundJoin: true,
    },
    map: darkMap,
  },
  {
    id: 'white',
    chrome: 'light',
    mapEnabled: false,
    swatch: ['#f0ece4', '#282320'],
    card: {
      bg: '#f0ece4',
      gridLine: black(0.025),
      gridCross: black(0.045),
      // Dark lines on a light ground stay faint, from 0.1 to 0.3, while the peaks keep the 0.55 to
      // 0.9 of whiteInk.
      contourStroke: (t) => sepia(0.1 + 0.2 * t),
      contourWidth: (t) => 0.8 + 0.7 * t,
      dotCurrent: sepia(0.45),
      dotOther: sepia(0.08),
      peakFill: (t) => sepia(0.55 + 0.35 * t),
      peakLabelFill: sepia(0.85),
      headingInk: '#2a2520',
      ruleInk: black(0.18),
      titleInk: 'rgba(42, 37, 32, 0.85)',
      statsInk: 'rgba(80, 70, 60, 0.5)',
      footerInk: '#2a2520',
      footerSep: 'rgba(80, 70, 60, 0.35)',
      frameOuter: black(0.18),
      frameInner: black(0.18),
      frameInnerWidth: 1.5,
      peakShadow: { color: sepia(0.5), blur: 10 },
    },
    map: {
      ...lightMap,
      contourColor: '#282320',
      twinkleColor: '#50483e',
      pointColor: '#6b655c',
      haloHoverColor: '#3c352e',
      leaderColor: '#282320',
      labelColor: 'rgba(42,37,32,0.9)',
      labelShadow: 'rgba(240,236,228,0.8)',
      gridColor: '#282320',
      fallbackBackground: '#f0ece4',
    },
  },
  {
    id: 'vintage',
    chrome: 'dark',
    swatch: ['#2d3b3a', '#a0b9b4'],
    card: {
      bg: '#2d3b3a',
      gridLine: sage(0.025),
      gridCross: sage(0.045),
      contourStroke: (t) => sage(0.28 + 0.42 * t),
      contourWidth: (t) => 0.8 + 0.9 * t,
      dotCurrent: 'rgba(220, 230, 225, 0.55)',
      dotOther: 'rgba(200, 215, 210, 0.12)',
      // This tint is lighter than sage and has no helper above, so the string is built in place.
      peakFill: (t) => `rgba(240, 250, 245, ${0.55 + 0.35 * t})`,
      peakLabelFill: 'rgba(240, 250, 245, 0.9)',
      headingInk: 'rgba(220, 235, 230, 0.9)',
      ruleInk: sage(0.4),
      titleInk: 'rgba(220, 235, 230, 0.75)',
      statsInk: sage(0.5),
      footerInk: 'rgba(220, 235, 230, 0.7)',
      footerSep: sage(0.35),
      frameOuter: sage(0.3),
      frameInner: sage(0.3),
      frameInnerWidth: 1.5,
      peakShadow: { color: 'rgba(200, 230, 220, 0.7)', blur: 12 },
    },
    map: {
      ...darkMap,
      contourColor: '#a0b9b4',
      contourAlpha: (t) => 0.18 + 0.42 * t,
      contourFlatAlpha: (t) => 0.24 + 0.5 * t,
      twinkleColor: '#f0faf5',
      pointColor: '#c8d7d2',
      glowColor: '#dcefe6',
      glowOpacity: 0.8,
      haloHoverColor: '#f0faf5',
      leaderColor: '#dcebe6',
      labelColor: 'rgba(240,250,245,0.92)',
      labelShadow: 'rgba(16,26,24,0.65)',
      gridColor: '#a0b9b4',
      gridOpacity: 0.12,
      fallbackBackground: '#2d3b3a',
    },
  },
  {
    id: 'treasure',
    chrome: 'dark',
    swatch: ['#13385B', '#ffffff'],
    card: {
      ...whiteInk,
      bg: '#13385B',
      contourStroke: (t) => white(0.25 + 0.45 * t),
      contourWidth: (t) => 0.8 + 0.7 * t,
      dotCurrent: white(0.6),
      dotOther: white(0.15),
      peakFill: (t) => white(0.65 + 0.3 * t),
      headingInk: white(0.95),
      ruleInk: white(0.4),
      titleInk: white(0.85),
      statsInk: white(0.6),
      footerInk: white(0.85),
      footerSep: white(0.4),
      frameOuter: white(0.35),
      frameInner: white(0.35),
    },
    map: {
      ...darkMap,
      contourAlpha: (t) => 0.16 + 0.42 * t,
      contourFlatAlpha: (t) => 0.22 + 0.5 * t,
      contourHighlightAlpha: 0.92,
      pointColor: '#e6eef7',
      glowColor: '#ffffff',
      glowOpacity: 0.8,
      labelColor: white(0.94),
      labelShadow: 'rgba(6,24,44,0.7)',
      gridOpacity: 0.11,
      fallbackBackground: '#13385B',
    },
  },
  {
    id: 'dark',
    chrome: 'dark',
    mapEnabled: false,
    swatch: ['#E17E6A', '#FCE5DB'],
    card: {
      bg: '#E17E6A',
      gridLine: coral(0.35),
      gridCross: coral(0.6),
      // The alpha jumps at half height instead of growing evenly: just below 0.5 it is about 0.31,
      // at 0.5 it is 0.65, and at the top 0.8. The upper contours thus stand apart from the lower
      // ones.
      contourStroke: (t) => cream(t >= 0.5 ? 0.5 + 0.3 * t : 0.2 + 0.22 * t),
      contourWidth: (t) => 0.5 + 0.8 * t,
      dotCurrent: coral(0.95),
      dotOther: coral(0.4),
      peakFill: (t) => cream(0.9 + 0.1 * t),
      peakLabelFill: cream(1),
      headingInk: cream(1),
      ruleInk: cream(0.55),
      titleInk: cream(1),
      statsInk: cream(0.9),
      footerInk: cream(1),
      footerSep: cream(0.55),
      frameOuter: cream(0.6),
      frameInner: coral(0.8),
      frameInnerWidth: 2,
    },
    map: {
      ...darkMap,
      contourColor: '#FCE5DB',
      contourAlpha: (t) => 0.2 + 0.42 * t,
      contourFlatAlpha: (t) => 0.26 + 0.5 * t,
      contourHighlightAlpha: 0.95,
      contourHighlightHaloAlpha: 0.32,
      twinkleColor: '#FCE5DB',
      pointColor: '#EEA091',
      glowColor: '#FCE5DB',
      haloHoverColor: '#FCE5DB',
      haloHoverOpacity: 0.85,
      haloActiveColor: '#FFF6F0',
      fireflyColor: '#FFE9DD',
      leaderColor: '#FCE5DB',
      leaderAlpha: 0.32,
      labelColor: cream(0.96),
      labelShadow: 'rgba(130,50,35,0.6)',
      gridColor: '#EEA091',
      gridOpacity: 0.3,
      fallbackBackground: '#E17E6A',
    },
  },
  {
    id: 'poster',
    chrome: 'dark',
    swatch: ['#3d5048', '#ffffff'],
    card: {
      ...whiteInk,
      bg: '#3d5048',
      // Low contours nearly vanish at 0.1 while high ones reach 0.65. The width below has the
      // widest span of all the cards, from 0.4 to 2.4.
      contourStroke: (t) => white(0.1 + 0.55 * t),
      contourWidth: (t) => 0.4 + 2 * t,
      headingInk: white(0.9),
      titleInk: white(0.8),
      statsInk: white(0.4),
      footerInk: white(0.85),
      footerSep: white(0.3),
      vignetteColor: 'rgba(10, 25, 15, 0.25)',
    },
    map: {
      ...darkMap,
      contourAlpha: (t) => 0.14 + 0.5 * t,
      contourFlatAlpha: (t) => 0.2 + 0.55 * t,
      contourHighlightAlpha: 0.92,
      pointColor: '#dfe8e3',
      labelColor: white(0.94),
      labelShadow: 'rgba(14,26,20,0.65)',
      gridOpacity: 0.12,
      fallbackBackground: '#3d5048',
    },
  },
]

/**
 * Null for an unknown id as well as for null itself, so a caller picks its own fallback.
 */
export const getColorScheme = (id: string | null): ColorScheme | null =>
  colorSchemes.find((scheme) => scheme.id === id) ?? null

/** Those that the live map can take. */
export const mapSchemes = colorSchemes.filter(({ mapEnabled }) => mapEnabled !== false)

/**
 * isDark counts only when no scheme has the id: 'white' gives its own light palette even with
 * isDark true. The id 'dark' finds the scheme of that name, not mapThemes.dark. mapEnabled is not
 * looked at here.
 */
export const mapPaletteFor = (id: string, isDark = true): MapPalette =>
  getColorScheme(id)?.map ?? mapThemes[isDark ? 'dark' : 'light']
