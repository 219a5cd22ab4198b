import { Asset, requestPermissionsAsync } from 'expo-media-library'
import { captureRef } from 'react-native-view-shot'
import type { Pictures } from './types'

const TO_ADD_ONLY = true

export const pictures: Pictures = {
  take: view => captureRef(view, { format: 'png', result: 'tmpfile' }),
  async keep(path) {
    const { granted } = await requestPermissionsAsync(TO_ADD_ONLY)
    if (granted) await Asset.create(path)
    return granted
  },
}
