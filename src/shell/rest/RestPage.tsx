import { type ComponentType, useEffect, useState } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { useSpoken } from '@/core/ui-lang/ui-lang'
import { useTheme } from '@/design/theme'
import { StartMessage } from '../start/StartMessage'
import { type Rest, rest } from './load-rest'

type Props = { name: Exclude<keyof Rest, 'Routines'> }

/** A page that comes with the rest of the app. Until then its ground is there. */
export function RestPage({ name }: Props) {
  const [loaded, setLoaded] = useState(rest.now)
  const [isMissing, setIsMissing] = useState(false)
  useEffect(() => {
    if (loaded || isMissing) return
    rest.load().catch(() => setIsMissing(true))
  }, [loaded, isMissing])
  useEffect(() => {
    rest.come.then(setLoaded)
  }, [])

  const Page: ComponentType | null | undefined = loaded?.[name]
  if (Page) return <Page />
  if (!isMissing) return <Waiting />
  return (
    <StartMessage
      title="没有连上网络"
      advice="应用还没取全。检查一下网络，再重新打开。"
      actions={[{ label: '重新打开', onPress: () => setIsMissing(false) }]}
    />
  )
}

function Waiting() {
  const { c } = useTheme()
  return (
    <View style={[styles.waiting, { backgroundColor: c.bg }]}>
      <ActivityIndicator aria-label={useSpoken('正在加载')} color={c.text2} />
    </View>
  )
}

const styles = StyleSheet.create({ waiting: { flex: 1, justifyContent: 'center' } })
