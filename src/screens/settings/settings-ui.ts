import { createUserStore } from '@/core/state/create-store'

export type SettingsOverlay =
  | 'studyLang'
  | 'nativeLang'
  | 'uiLang'
  | 'translate'
  | 'repeat'
  | 'speed'
  | 'flows'
  | 'shadowKeep'
  | 'transcribe'

type Scroll = {
  /** Whether the page is scrolled and shows its compact header. */
  compact: boolean
  /** Whether the page is scrolled to its lower part. */
  lower: boolean
}

export type SettingsUiState = Scroll & {
  /** The popup, sheet or page that is open over the settings. */
  overlay: SettingsOverlay | null
  setScroll(scroll: Scroll): void
  open(overlay: SettingsOverlay): void
  close(): void
}

export const useSettingsUi = createUserStore<SettingsUiState>('settingsUi', (set, get) => ({
  compact: false,
  lower: false,
  overlay: null,
  setScroll({ compact, lower }) {
    // Called many times a second while scrolling, so unchanged values must not cause a re-render.
    const state = get()
    if (compact !== state.compact || lower !== state.lower) set({ compact, lower })
  },
  open: overlay => set({ overlay }),
  close: () => set({ overlay: null }),
}))
