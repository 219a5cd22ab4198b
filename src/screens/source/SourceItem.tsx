import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import type { SourceItemRow } from '@/feeds/source/types'
import type { ScreenCode } from '@/nav/codes'
import { artUri } from '@/ui/pages/source-parts'
import type { OnRowLongPress } from '@/ui/rows/PressableRow'
import { EpisodeTile, LocalTile } from './EpisodeTiles'
import { LivePlay, RowAction } from './RowAction'
import { episodeProps, localProps } from './row-props'
import { demoTaps, liveTaps } from './row-taps'

export type OpenRowMenu = (row: SourceItemRow, view: Parameters<OnRowLongPress>[0]) => void

type Props = {
  row: SourceItemRow
  /** The address of the picture whose colours the row takes, unless it has one of its own. */
  tint: string | null
  /** Of the page, for a row of the demo world. */
  code: ScreenCode | null
  isFirst: boolean
  openMenu: OpenRowMenu
}

/** An item in the list. */
export const SourceItem = memo(function SourceItem({ row, tint, code, isFirst, openMenu }: Props) {
  const { key, local, title, thumb, action } = row
  const taps = code ? demoTaps(row, code, isFirst) : liveTaps(row)
  const isPlayable = !code && action?.kind === 'play'
  const trailing = isPlayable ? (
    <LivePlay itemKey={key} title={title} />
  ) : (
    action && <RowAction skin action={action} tap={taps.action} />
  )
  const onLongPress: OnRowLongPress = view => openMenu(row, view)
  const common = {
    tint: artUri(thumb) ?? tint,
    trailing,
    onLongPress: isPlayable || (local && !code) ? onLongPress : undefined,
  }
  return (
    <View style={styles.item}>
      {local ? (
        <LocalTile
          {...localProps(row, taps)}
          {...common}
          onPress={code ? undefined : taps.title?.onPress}
        />
      ) : (
        <EpisodeTile {...episodeProps(row, taps)} {...common} />
      )}
    </View>
  )
})

const styles = StyleSheet.create({ item: { marginHorizontal: 12, marginBottom: 8 } })
