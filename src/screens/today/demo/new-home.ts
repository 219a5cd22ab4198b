import { useAccount } from '@/core/gate/account-state'
import { useNowPlaying } from '@/playback/core/now-playing'
import { patchDemo } from '@/scenes/demo'

/** Nobody has signed in on this phone, and nothing is subscribed. */
export function showNewUser(): void {
  useAccount.getState().setStatus('neverSignedIn')
  patchDemo(world => {
    world.sources = []
  })
}

export function showNewHome(): void {
  showNewUser()
  useNowPlaying.getState().set({ itemKey: null })
}
