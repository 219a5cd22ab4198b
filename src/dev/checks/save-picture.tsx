import { createRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { files } from '@/platform/files'
import { pictures } from '@/platform/pictures'
import type { Check } from './check'

const sample = createRef<View>()

/** Tests how a share card is saved to the user's photos. */
export const savePictureCheck: Check = {
  title: '存图测试',
  about: '每跑一遍，相册里多一张蓝色的图。',
  steps() {
    let picture = ''
    return [
      {
        name: '把色块画成图片',
        run: async () => {
          picture = await pictures.take(sample.current!)
          const size = files.info(picture)?.size
          if (!size) throw new Error('图片是空的')
          return [`${size} 字节`]
        },
      },
      {
        name: '存到相册',
        run: async () => {
          if (!(await pictures.save(picture))) throw new Error('没给存到相册的权限')
          return []
        },
      },
    ]
  },
  // Without this, Android removes a view that has only a background colour.
  More: () => <View ref={sample} collapsable={false} style={styles.sample} />,
}

const styles = StyleSheet.create({
  sample: { alignSelf: 'center', width: 240, height: 320, backgroundColor: '#2F6FDE' },
})
