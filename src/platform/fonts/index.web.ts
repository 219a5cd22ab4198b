import { Asset } from 'expo-asset'
import { faces, names } from './generated/slices'
import type { Fonts } from './types'

const SANS = 'ascent-override: 116%; descent-override: 28.8%; line-gap-override: 0%'
const SERIF = 'ascent-override: 115.1%; descent-override: 28.6%; line-gap-override: 0%'
const MONO = 'ascent-override: 102%; descent-override: 30%; line-gap-override: 0%'

/** Each face is asked for by name alone. What it is drawn in mustn't be made bolder than it is. */
const ANY_WEIGHT = 'font-weight: 1 1000'

/**
 * Fonts of Linux, Android, Apple and Windows that look alike. They draw a text until its slices
 * are there, and what no slice has. With the face's own metrics, lines stay where they are.
 */
const STAND_INS = [
  {
    like: /SansSC-Regular/,
    fonts: ['Noto Sans CJK SC', 'NotoSansCJKsc-Regular', 'PingFangSC-Regular', 'Microsoft YaHei'],
    metrics: SANS,
  },
  {
    like: /SansSC/,
    fonts: ['Noto Sans CJK SC Bold', 'PingFangSC-Semibold', 'Microsoft YaHei Bold'],
    metrics: SANS,
  },
  {
    like: /SansJP.*Regular/,
    fonts: ['Noto Sans CJK JP', 'NotoSansCJKjp-Regular', 'HiraginoSans-W3', 'Yu Gothic Medium'],
    metrics: SANS,
  },
  {
    like: /SansJP/,
    fonts: ['Noto Sans CJK JP Bold', 'HiraginoSans-W6', 'Yu Gothic Bold'],
    metrics: SANS,
  },
  {
    like: /SerifJP.*Regular/,
    fonts: ['Noto Serif CJK JP', 'HiraMinProN-W3', 'Yu Mincho Regular'],
    metrics: SERIF,
  },
  {
    like: /SerifJP/,
    fonts: ['Noto Serif CJK JP SemiBold', 'HiraMinProN-W6', 'Yu Mincho Demibold'],
    metrics: SERIF,
  },
  {
    like: /Mono-Regular/,
    fonts: ['DejaVu Sans Mono', 'Menlo-Regular', 'Consolas'],
    metrics: MONO,
  },
  {
    like: /Mono/,
    fonts: ['DejaVu Sans Mono Bold', 'Menlo-Bold', 'Consolas Bold'],
    metrics: MONO,
  },
]

function standInRule(face: string): string {
  const { fonts, metrics } = STAND_INS.find(({ like }) => like.test(face))!
  const sources = fonts.map(font => `local('${font}')`)
  return `@font-face { font-family: '${face}'; ${ANY_WEIGHT}; src: ${sources}; ${metrics} }`
}

/** The faces that choosers use. */
const NAMES_IN = ['TavolinSansSC-Regular', 'TavolinSansSC-SemiBold']
let hasNames = false

/** What the system can't draw it shows as boxes, which are all equally wide. */
function lackingNames(): typeof names {
  const canvas = document.createElement('canvas').getContext('2d')!
  canvas.font = '100px sans-serif'
  const widthOf = (letter: string) => canvas.measureText(letter).width
  const boxWidth = widthOf('\u0378') // Stands for no letter.
  return names.filter(({ name }) => widthOf(name[0]!) === boxWidth)
}

function addRules(rules: readonly string[], page = document): void {
  const style = page.createElement('style')
  style.textContent = rules.join('\n')
  page.head.append(style)
}

export const fonts = {
  /** Each window has faces of its own. */
  register(page = document) {
    const rules = faces.flatMap(({ face, ranges, files }) => [
      // Of several rules for a character the browser prefers the last.
      standInRule(face),
      // It fetches a slice once the page shows one of its characters.
      ...files.map((file, index) => {
        const { uri } = Asset.fromModule(file)
        return `@font-face {
          font-family: '${face}';
          ${ANY_WEIGHT};
          src: url('${uri}') format('woff2');
          font-display: swap;
          unicode-range: ${ranges[index]}
        }`
      }),
    ])
    addRules(rules, page)
    // Where a line's letters stand is told by the slice that has the blank, which browsers don't
    // fetch for a text without one.
    const asked = new Set<string>()
    page.fonts.addEventListener('loadingdone', ({ fontfaces }) => {
      for (const { family } of fontfaces) {
        if (asked.has(family)) continue
        asked.add(family)
        // It also fails where only the stand-in is missing.
        page.fonts.load(`1em ${family}`, ' ').catch(() => {})
      }
    })
  },
  registerNames() {
    if (hasNames) return
    hasNames = true
    const rules = lackingNames().flatMap(({ name, file }) => {
      const { uri } = Asset.fromModule(file)
      const letters = Array.from(name, letter => `U+${letter.codePointAt(0)!.toString(16)}`)
      return NAMES_IN.map(
        face => `@font-face {
          font-family: '${face}';
          ${ANY_WEIGHT};
          src: url('${uri}') format('woff2');
          unicode-range: ${letters}
        }`,
      )
    })
    addRules(rules)
  },
  onceArrived(callback) {
    document.fonts.ready.then(callback)
  },
} satisfies Fonts
