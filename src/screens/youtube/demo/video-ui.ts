import { createStore } from '@/core/state/create-store'

/** States in which a designed screen can show a video's page. */
export type VideoPreset = 'noJa' | 'blocked'

export type VideoUiState = {
  /** Initial states by video. */
  presets: Readonly<Record<string, VideoPreset>>
  setPreset(video: string, preset: VideoPreset): void
  /** Call when the page has opened. Clears its initial state. */
  open(video: string): void
}

export const useVideoUi = createStore<VideoUiState>('youtube.ui', set => ({
  presets: {},
  setPreset: (video, preset) =>
    set(({ presets }) => ({ presets: { ...presets, [video]: preset } })),
  open: video =>
    set(({ presets }) => {
      const { [video]: _, ...others } = presets
      return { presets: others }
    }),
}))
