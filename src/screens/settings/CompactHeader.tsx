import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { useFullBleedBackground } from '@/ui/kit/column'
import { useScreenReaderVisibility } from '@/ui/kit/overlays/accessibility-layers'
import { usePageTop } from '@/ui/kit/short-window'
import { TopBar } from '@/ui/kit/top-bar'

type Props = { back: ReactNode; color: string; divider?: boolean }

/** Stays at the top while the page scrolls. */
export function CompactHeader({ back, color, divider }: Props) {
  const background = { paddingTop: usePageTop(), backgroundColor: color }
  return (
    <View
      {...useScreenReaderVisibility()}
      style={[styles.header, useFullBleedBackground(), background]}
    >
      <TopBar divider={divider} left={back} title={{ text: '设置', variant: 'compact' }} />
    </View>
  )
}

const styles = StyleSheet.create({ header: { position: 'absolute', top: 0 } })
