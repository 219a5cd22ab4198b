import { useEffect, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { faceOf, fontOf } from '@/design/text/faces'
import { useTheme } from '@/design/theme'
import { databases } from '@/platform/database'
import type { SaveFailure } from '@/platform/database/types'

const TEXT: Record<SaveFailure, string> = {
  diskFull: '存储空间满了，刚才的改动还没保存。清出空间后会自动保存，先别关掉这一页。',
  unknown: '刚才的改动还没保存，正在重试。先别关掉这一页。',
}

/** Stands over the app for as long as something that the user did is not on the disk. */
export function UnsavedNotice() {
  const { c } = useTheme()
  const [failure, setFailure] = useState<SaveFailure | null>(null)
  useEffect(() => databases.onSaveFailure(setFailure), [])
  if (!failure) return null
  return (
    <View
      style={[styles.notice, { backgroundColor: c.elevated, borderColor: c.line }]}
      role="alert"
    >
      <Text style={[styles.text, { color: c.text }]}>{TEXT[failure]}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  notice: {
    position: 'absolute',
    left: 16,
    right: 16,
    bottom: 34,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 14,
    paddingHorizontal: 16,
    paddingVertical: 12,
  },
  text: { ...fontOf(faceOf('cn', 400)), fontSize: 14, lineHeight: 22 },
})
