import { clearSharedPayloads, getSharedPayloads } from 'expo-sharing'
import { AppState, Linking } from 'react-native'
import type { Shares } from './types'

export const shares: Shares = {
  listen(listener) {
    function take() {
      const payloads = getSharedPayloads()
      clearSharedPayloads()
      for (const { value, shareType } of payloads)
        listener({ text: value, ...(shareType === 'url' && { webUrl: value }) })
    }
    const early = setTimeout(take)
    // Sharing brings the app to the front, unless both apps are on the screen.
    const subscriptions = [
      AppState.addEventListener('change', state => state === 'active' && take()),
      Linking.addEventListener('url', take),
    ]
    return () => {
      clearTimeout(early)
      for (const subscription of subscriptions) subscription.remove()
    }
  },
}
