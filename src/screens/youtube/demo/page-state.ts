import type { ScreenCode } from '@/nav/codes'
import type { VideoPreset } from './video-ui'
import type { VideoView } from './video-view'

/** How the page of a demo video stands: its captions are waited for, there, or won't come. */
export type VideoPageState = 'waiting' | 'ready' | VideoPreset

const STATE_OF: { readonly [Code in ScreenCode]?: VideoPageState } = {
  H59: 'waiting',
  H55: 'ready',
  H55b: 'ready',
  H23b: 'ready',
  H60: 'noJa',
  H61: 'blocked',
}

/** Undefined for a code that isn't the page's own. */
export const stateOfCode = (code: ScreenCode): VideoPageState | undefined => STATE_OF[code]

export const UNREADY_CODE = { waiting: 'H59', noJa: 'H60', blocked: 'H61' } as const

/** What waiting leads to, and how long that takes. */
export function outcomeOf({ outcome, hasLines }: VideoView): {
  state: VideoPageState
  afterMs: number
} {
  if (outcome?.outcome === 'blocked') return { state: 'blocked', afterMs: 800 }
  if (outcome?.outcome !== 'ready' || !hasLines) return { state: 'noJa', afterMs: 3000 }
  return { state: 'ready', afterMs: 1200 }
}
