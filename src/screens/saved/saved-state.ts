import { createStore } from '@/core/state/create-store'

/** Set until the saved tab has shown its clips. */
export const useClipsTab = createStore<{ ask: boolean }>('clipsTab', () => ({ ask: false }))

export const askClipsTab = (): void => useClipsTab.setState({ ask: true })
