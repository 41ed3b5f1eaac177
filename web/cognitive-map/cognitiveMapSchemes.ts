/** The colours of the live map and of the poster. */

/** `t` is the height of a band or of a peak, from 0 to 1. */
type ByHeight<Value> = (t: number) => Value

export interface MapPalette {
  contourColor: string
  contourAlpha: ByHeight<number>
  contourFlatAlpha: ByHeight<number>
  contourHighlightAlpha: number
  contourHighlightHaloAlpha: number
  twinkleColor: string
  pointColor: string
  glowColor: string
  glowOpacity: number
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
  fallbackBackground: string
}

export interface CardPalette {
  bg: string
  gridLine: string
  gridCross: string
  contourGradient?: { lite: ByHeight<string>; dark: ByHeight<string> }
  contourStroke: ByHeight<string>
  contourWidth: ByHeight<number>
  contourRoundJoin?: boolean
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

export interface ColorScheme {
  id: string
  /** Background and ink. */
  swatch: [string, string]
  card: CardPalette
  /** A scheme without it is a style of the poster only. */
  map?: MapPalette
}

/** The live map is dark in both themes. */
export const defaultPalette: MapPalette = {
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

export const colorSchemes: ColorScheme[] = [
  {
    id: 'topo',
    swatch: ['#1a1a1a', '#ffffff'],
    card: {
      bg: '#1a1a1a',
      gridLine: 'rgba(255, 255, 255, 0.025)',
      gridCross: 'rgba(255, 255, 255, 0.045)',
      contourGradient: {
        lite: (t) => `rgba(255, 255, 255, ${0.28 + 0.42 * t})`,
        dark: (t) => `rgba(255, 255, 255, ${0.02 + 0.06 * t})`,
      },
      contourStroke: (t) => `rgba(255, 255, 255, ${0.28 + 0.42 * t})`,
      contourWidth: (t) => 0.8 + t,
      contourRoundJoin: true,
      dotCurrent: 'rgba(255, 255, 255, 0.5)',
      dotOther: 'rgba(255, 255, 255, 0.1)',
      peakFill: (t) => `rgba(255, 255, 255, ${0.55 + 0.35 * t})`,
      peakLabelFill: 'rgba(255,255,255,0.95)',
      headingInk: '#e8e8e8',
      ruleInk: 'rgba(255, 255, 255, 0.2)',
      titleInk: 'rgba(220, 220, 220, 0.9)',
      statsInk: 'rgba(180, 180, 180, 0.5)',
      footerInk: '#e8e8e8',
      footerSep: 'rgba(200, 200, 200, 0.4)',
      frameOuter: 'rgba(255, 255, 255, 0.2)',
      frameInner: 'rgba(255, 255, 255, 0.2)',
      frameInnerWidth: 1.5,
    },
    map: defaultPalette,
  },
  {
    id: 'white',
    swatch: ['#f0ece4', '#282320'],
    card: {
      bg: '#f0ece4',
      gridLine: 'rgba(0, 0, 0, 0.025)',
      gridCross: 'rgba(0, 0, 0, 0.045)',
      contourStroke: (t) => `rgba(40, 35, 30, ${0.1 + 0.2 * t})`,
      contourWidth: (t) => 0.8 + 0.7 * t,
      dotCurrent: 'rgba(40, 35, 30, 0.45)',
      dotOther: 'rgba(40, 35, 30, 0.08)',
      peakFill: (t) => `rgba(40, 35, 30, ${0.55 + 0.35 * t})`,
      peakLabelFill: 'rgba(40, 35, 30, 0.85)',
      headingInk: '#2a2520',
      ruleInk: 'rgba(0, 0, 0, 0.18)',
      titleInk: 'rgba(42, 37, 32, 0.85)',
      statsInk: 'rgba(80, 70, 60, 0.5)',
      footerInk: '#2a2520',
      footerSep: 'rgba(80, 70, 60, 0.35)',
      frameOuter: 'rgba(0, 0, 0, 0.18)',
      frameInner: 'rgba(0, 0, 0, 0.18)',
      frameInnerWidth: 1.5,
      peakShadow: { color: 'rgba(40, 35, 30, 0.5)', blur: 10 },
    },
  },
  {
    id: 'vintage',
    swatch: ['#2d3b3a', '#a0b9b4'],
    card: {
      bg: '#2d3b3a',
      gridLine: 'rgba(160, 185, 180, 0.025)',
      gridCross: 'rgba(160, 185, 180, 0.045)',
      contourStroke: (t) => `rgba(160, 185, 180, ${0.28 + 0.42 * t})`,
      contourWidth: (t) => 0.8 + 0.9 * t,
      dotCurrent: 'rgba(220, 230, 225, 0.55)',
      dotOther: 'rgba(200, 215, 210, 0.12)',
      peakFill: (t) => `rgba(240, 250, 245, ${0.55 + 0.35 * t})`,
      peakLabelFill: 'rgba(240, 250, 245, 0.9)',
      headingInk: 'rgba(220, 235, 230, 0.9)',
      ruleInk: 'rgba(160, 185, 180, 0.4)',
      titleInk: 'rgba(220, 235, 230, 0.75)',
      statsInk: 'rgba(160, 185, 180, 0.5)',
      footerInk: 'rgba(220, 235, 230, 0.7)',
      footerSep: 'rgba(160, 185, 180, 0.35)',
      frameOuter: 'rgba(160, 185, 180, 0.3)',
      frameInner: 'rgba(160, 185, 180, 0.3)',
      frameInnerWidth: 1.5,
      peakShadow: { color: 'rgba(200, 230, 220, 0.7)', blur: 12 },
    },
    map: {
      contourColor: '#a0b9b4',
      contourAlpha: (t) => 0.18 + 0.42 * t,
      contourFlatAlpha: (t) => 0.24 + 0.5 * t,
      contourHighlightAlpha: 0.9,
      contourHighlightHaloAlpha: 0.3,
      twinkleColor: '#f0faf5',
      pointColor: '#c8d7d2',
      glowColor: '#dcefe6',
      glowOpacity: 0.8,
      glowAdditive: true,
      haloHoverColor: '#f0faf5',
      haloHoverOpacity: 0.8,
      haloActiveColor: '#ffe6aa',
      haloActiveOpacity: 0.95,
      fireflyColor: '#ffefc2',
      fireflyAdditive: true,
      leaderColor: '#dcebe6',
      leaderAlpha: 0.3,
      labelColor: 'rgba(240,250,245,0.92)',
      labelShadow: 'rgba(16,26,24,0.65)',
      gridColor: '#a0b9b4',
      gridOpacity: 0.12,
      fallbackBackground: '#2d3b3a',
    },
  },
  {
    id: 'treasure',
    swatch: ['#13385B', '#ffffff'],
    card: {
      bg: '#13385B',
      gridLine: 'rgba(255, 255, 255, 0.025)',
      gridCross: 'rgba(255, 255, 255, 0.045)',
      contourStroke: (t) => `rgba(255, 255, 255, ${0.25 + 0.45 * t})`,
      contourWidth: (t) => 0.8 + 0.7 * t,
      dotCurrent: 'rgba(255, 255, 255, 0.6)',
      dotOther: 'rgba(255, 255, 255, 0.15)',
      peakFill: (t) => `rgba(255, 255, 255, ${0.65 + 0.3 * t})`,
      peakLabelFill: 'rgba(255, 255, 255, 0.95)',
      headingInk: 'rgba(255, 255, 255, 0.95)',
      ruleInk: 'rgba(255, 255, 255, 0.4)',
      titleInk: 'rgba(255, 255, 255, 0.85)',
      statsInk: 'rgba(255, 255, 255, 0.6)',
      footerInk: 'rgba(255, 255, 255, 0.85)',
      footerSep: 'rgba(255, 255, 255, 0.4)',
      frameOuter: 'rgba(255, 255, 255, 0.35)',
      frameInner: 'rgba(255, 255, 255, 0.35)',
      frameInnerWidth: 1.5,
    },
    map: {
      contourColor: '#ffffff',
      contourAlpha: (t) => 0.16 + 0.42 * t,
      contourFlatAlpha: (t) => 0.22 + 0.5 * t,
      contourHighlightAlpha: 0.92,
      contourHighlightHaloAlpha: 0.3,
      twinkleColor: '#ffffff',
      pointColor: '#e6eef7',
      glowColor: '#ffffff',
      glowOpacity: 0.8,
      glowAdditive: true,
      haloHoverColor: '#ffffff',
      haloHoverOpacity: 0.8,
      haloActiveColor: '#ffe6aa',
      haloActiveOpacity: 0.95,
      fireflyColor: '#ffefc2',
      fireflyAdditive: true,
      leaderColor: '#ffffff',
      leaderAlpha: 0.3,
      labelColor: 'rgba(255,255,255,0.94)',
      labelShadow: 'rgba(6,24,44,0.7)',
      gridColor: '#ffffff',
      gridOpacity: 0.11,
      fallbackBackground: '#13385B',
    },
  },
  {
    id: 'dark',
    swatch: ['#E17E6A', '#FCE5DB'],
    card: {
      bg: '#E17E6A',
      gridLine: 'rgba(238, 160, 145, 0.35)',
      gridCross: 'rgba(238, 160, 145, 0.6)',
      contourStroke: (t) => `rgba(252, 229, 219, ${t >= 0.5 ? 0.5 + 0.3 * t : 0.2 + 0.22 * t})`,
      contourWidth: (t) => 0.5 + 0.8 * t,
      dotCurrent: 'rgba(238, 160, 145, 0.95)',
      dotOther: 'rgba(238, 160, 145, 0.4)',
      peakFill: (t) => `rgba(252, 229, 219, ${0.9 + 0.1 * t})`,
      peakLabelFill: 'rgba(252, 229, 219, 1)',
      headingInk: 'rgba(252, 229, 219, 1)',
      ruleInk: 'rgba(252, 229, 219, 0.55)',
      titleInk: 'rgba(252, 229, 219, 1)',
      statsInk: 'rgba(252, 229, 219, 0.9)',
      footerInk: 'rgba(252, 229, 219, 1)',
      footerSep: 'rgba(252, 229, 219, 0.55)',
      frameOuter: 'rgba(252, 229, 219, 0.6)',
      frameInner: 'rgba(238, 160, 145, 0.8)',
      frameInnerWidth: 2,
    },
  },
  {
    id: 'poster',
    swatch: ['#3d5048', '#ffffff'],
    card: {
      bg: '#3d5048',
      gridLine: 'rgba(255, 255, 255, 0.025)',
      gridCross: 'rgba(255, 255, 255, 0.045)',
      contourStroke: (t) => `rgba(255, 255, 255, ${0.1 + 0.55 * t})`,
      contourWidth: (t) => 0.4 + 2 * t,
      dotCurrent: 'rgba(255, 255, 255, 0.5)',
      dotOther: 'rgba(255, 255, 255, 0.1)',
      peakFill: (t) => `rgba(255, 255, 255, ${0.55 + 0.35 * t})`,
      peakLabelFill: 'rgba(255, 255, 255, 0.95)',
      headingInk: 'rgba(255, 255, 255, 0.9)',
      ruleInk: 'rgba(255, 255, 255, 0.2)',
      titleInk: 'rgba(255, 255, 255, 0.8)',
      statsInk: 'rgba(255, 255, 255, 0.4)',
      footerInk: 'rgba(255, 255, 255, 0.85)',
      footerSep: 'rgba(255, 255, 255, 0.3)',
      frameOuter: 'rgba(255, 255, 255, 0.2)',
      frameInner: 'rgba(255, 255, 255, 0.2)',
      frameInnerWidth: 1.5,
      vignetteColor: 'rgba(10, 25, 15, 0.25)',
    },
    map: {
      contourColor: '#ffffff',
      contourAlpha: (t) => 0.14 + 0.5 * t,
      contourFlatAlpha: (t) => 0.2 + 0.55 * t,
      contourHighlightAlpha: 0.92,
      contourHighlightHaloAlpha: 0.3,
      twinkleColor: '#ffffff',
      pointColor: '#dfe8e3',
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
      labelColor: 'rgba(255,255,255,0.94)',
      labelShadow: 'rgba(14,26,20,0.65)',
      gridColor: '#ffffff',
      gridOpacity: 0.12,
      fallbackBackground: '#3d5048',
    },
  },
]

export const getColorScheme = (id: string | null): ColorScheme | null =>
  colorSchemes.find((scheme) => scheme.id === id) ?? null

export const mapPaletteFor = (id: string): MapPalette => getColorScheme(id)?.map ?? defaultPalette
