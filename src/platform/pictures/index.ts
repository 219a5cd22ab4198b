import { Asset, requestPermissionsAsync } from 'expo-media-library'
import { PixelRatio } from 'react-native'
import { captureRef } from 'react-native-view-shot'
import type { Pictures } from './types'

const TO_ADD_ONLY = true

export const pictures: Pictures = {
  pixelRatio: () => PixelRatio.get(),
  prepare() {},
  take: view => captureRef(view, { format: 'png', result: 'tmpfile' }),
  async save(path) {
    const { granted } = await requestPermissionsAsync(TO_ADD_ONLY)
    if (granted) await Asset.create(path)
    return granted
  },
}
