/** The guide's pictures: screens of a phone, 120 wide and 200 high, made of a few kinds of rounded boxes. */

/** "ours" is whatever belongs to kovra, "tap" the place of the finger. */
type Paint = 'line' | 'tile' | 'panel' | 'mark' | 'link' | 'ours' | 'tap'

/**
 * `x` and `y` are the upper left corner, in the units of the 120 by 200 screen.
 */
export interface Shape {
  paint: Paint
  x: number
  y: number
  width: number
  height: number
}

/**
 * Without a height the box is a square. It comes as a list of one, so that single boxes and groups
 * can be spread and joined alike.
 */
const box = (paint: Paint, x: number, y: number, width: number, height = width): Shape[] => [
  { paint, x, y, width, height },
]
/**
 * Takes the centre, not the corner: `tap(60, 120)` is an 18 wide box from 51, 111.
 */
const tap = (x: number, y: number) => box('tap', x - 9, y - 9, 18)

/**
 * `flat` joins what each turn draws into one list, so the drawings can be nested in a sketch like
 * a single box.
 */
const repeat = (count: number, draw: (index: number) => Shape[]) =>
  Array.from({ length: count }, (_, index) => draw(index)).flat()

/** A paragraph, whose last line is shorter. */
const lines = (x: number, y: number, width: number, count: number) =>
  repeat(count, (index) => box('line', x, y + index * 8, index === count - 1 ? width * 0.6 : width, 3))

/** Rows of four apps. */
const apps = (y: number, count: number) =>
  repeat(count, (index) => box('tile', 14 + (index % 4) * 25, y + Math.floor(index / 4) * 25, 17))

/**
 * The right edge stays at 110 whatever `x` is: `memo(72, 24)` is 86 wide, and its text runs from
 * 32 to 102, leaving 8 on either side.
 */
const memo = (y: number, x = 10) => [
  ...box('panel', x, y, 110 - x, 42),
  ...box('link', x + 8, y + 8, 22, 4),
  ...lines(x + 8, y + 19, 94 - x, 2),
]

/** A list in which one row is kovra's. */
const choices = (y: number) => [
  ...box('panel', 10, y, 100, 80),
  ...repeat(3, (row) => box(row === 1 ? 'ours' : 'tile', 18, y + 9 + row * 24, 14)),
  ...repeat(3, (row) => box('line', 40, y + 14 + row * 24, 44, 3)),
  ...tap(94, y + 40),
]

/**
 * Both boxes are centred on 60, the middle of the screen.
 */
const clock = [...box('line', 42, 28, 36, 3), ...box('tile', 28, 38, 64, 24)]
/**
 * The first paragraph has lines at 42, 50, 58 and so on to 90. The mark of `selection`, from 55 to
 * 80, covers those at 58, 66 and 74, so moving the paragraph means moving the mark.
 */
const article = [...box('tile', 14, 22, 64, 8), ...lines(14, 42, 92, 7), ...lines(14, 108, 92, 9)]
/**
 * Eleven tiles fill rows of four, four and three. The free twelfth place is at 14 + 3 * 25 = 89
 * and 26 + 2 * 25 = 76, just where `controlCentre` puts its own box.
 */
const switches = [...box('panel', 8, 16, 104, 86), ...apps(26, 11)]
const reviewCard = [...box('panel', 18, 44, 84, 100), ...box('link', 26, 56, 22, 4), ...lines(26, 68, 68, 6)]

/** One of the three squares by which a camera finds a QR code. */
const codeCorner = (x: number, y: number) => [...box('line', x, y, 22), ...box('panel', x + 5, y + 5, 12)]

/**
 * Each sketch is a list of groups of boxes. A view that paints them in this order lays later ones
 * on top, which is why `selection` names its mark before the article and `setting` its panel
 * before the rows. Places in a grid come from the index: in `editor`, key 8 has column 2 and row
 * 1, so it stands at 11 + 2 * 17 = 45 and 126 + 20 = 146. `satisfies` checks the shapes yet keeps
 * the exact keys.
 */
export const SKETCHES = {
  lockScreen: [clock, tap(60, 120)],
  lockScreenChoices: [clock, choices(108)],
  lockScreenWidget: [clock, box('ours', 28, 70, 18), box('tile', 51, 70, 18), box('tile', 74, 70, 18)],
  homeScreen: [apps(22, 10), tap(72, 130)],
  homeScreenChoices: [apps(22, 10), choices(108)],
  homeScreenWidget: [box('ours', 14, 22, 92, 42), apps(72, 10), tap(88, 43)],
  editor: [
    box('panel', 10, 22, 100, 92),
    lines(18, 34, 84, 3),
    box('ours', 84, 96, 18, 10),
    repeat(18, (key) => box('tile', 11 + (key % 6) * 17, 126 + Math.floor(key / 6) * 20, 13, 16)),
  ],
  setting: [
    box('panel', 10, 30, 100, 96),
    repeat(4, (row) => box('line', 18, 41 + row * 24, 48, 3)),
    repeat(4, (row) => box(row === 1 ? 'ours' : 'tile', 84, 38 + row * 24, 18, 9)),
    tap(97, 67),
  ],
  selection: [box('mark', 12, 55, 96, 25), article, tap(98, 68)],
  shareSheet: [lines(14, 24, 92, 9), choices(108)],
  memos: [repeat(3, (index) => memo(22 + index * 50))],
  api: [apps(24, 4), repeat(4, (dot) => box('ours', 58, 54 + dot * 10, 4)), memo(102)],
  sidebar: [
    article,
    box('panel', 86, 50, 28, 84),
    box('tile', 92, 58, 16),
    box('ours', 92, 84, 16),
    tap(100, 92),
  ],
  floating: [article, box('panel', 40, 96, 72, 72), lines(48, 108, 56, 3), box('ours', 86, 150, 18, 10)],
  controlCentre: [switches, box('ours', 89, 76, 17), tap(98, 85)],
  controlCentreChoices: [switches, choices(108)],
  tagTree: [
    [0, 1, 1, 2, 0, 1, 0].flatMap((depth, row) => box('link', 16 + depth * 14, 30 + row * 20, 44, 5)),
  ],
  review: [reviewCard, repeat(3, (dot) => box(dot ? 'line' : 'ours', 48 + dot * 10, 156, 4))],
  reviewNotice: [clock, box('panel', 10, 84, 100, 30), box('ours', 18, 92, 14), lines(40, 93, 62, 2)],
  memoMenu: [memo(22), memo(72), choices(48)],
  related: [memo(22), box('ours', 14, 72, 2, 92), memo(72, 24), memo(122, 24)],
  scan: [
    box('panel', 22, 52, 76),
    codeCorner(30, 60),
    codeCorner(68, 60),
    codeCorner(30, 98),
    repeat(5, (dot) => box('line', 68 + ((dot * 2) % 3) * 8, 98 + Math.floor((dot * 2) / 3) * 8, 6)),
    box('ours', 14, 89, 92, 2),
    lines(36, 144, 48, 2),
  ],
  chat: [
    box('panel', 30, 28, 62, 28),
    lines(38, 36, 46, 2),
    box('tile', 96, 28, 14),
    box('ours', 10, 68, 14),
    box('panel', 28, 68, 50, 19),
    box('line', 36, 76, 34, 3),
    box('panel', 10, 168, 76, 18),
    box('ours', 90, 171, 20, 12),
  ],
} satisfies Record<string, Shape[][]>

/**
 * Follows the keys above, so a new sketch can be named in a section at once.
 */
export type SketchName = keyof typeof SKETCHES
