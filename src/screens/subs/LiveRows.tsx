import { memo, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { asIs } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import type { SubsFolder } from '@/feeds/layout/layout'
import { subsLayout } from '@/feeds/layout/subs-layout'
import { go } from '@/nav/navigate-ops'
import { Tap } from '@/nav/tap'
import { Grow } from '@/ui/kit/list-rows'
import { Shrink } from '@/ui/kit/shrink'
import { SkinBadge } from '@/ui/pages/source-parts'
import { SkinSourceRow } from '@/ui/pages/source-rows'
import { Frost, SKIN_SPACE, useSkin } from '@/ui/skin/surfaces'
import { type SubsRow, unreadLabel, useNextTitle } from './subs-view'

type LiveRowProps = {
  source: SubsRow
  isInFolder: boolean
  now: number
  /** Receives the row's view, to which the menu is anchored. */
  onMenu: (row: View | null, source: SubsRow) => void
}

export const LiveRow = memo(({ source, isInFolder, now, onMenu }: LiveRowProps) => {
  const { key, target, ...rowProps } = source
  const row = useRef<View>(null)
  return (
    <View ref={row} style={isInFolder && styles.inFolder}>
      <SkinSourceRow
        {...rowProps}
        subtitle={useNextTitle(key, now)}
        tap={{
          onPress: () => go(target, { id: key }),
          onLongPress: () => onMenu(row.current, source),
        }}
      />
    </View>
  )
})

type FolderRowProps = {
  folder: SubsFolder
  /** Number of sources in the folder. */
  count: number
  unread: number
  onMenu: (row: View | null, folder: SubsFolder) => void
}

/** A folder of subscriptions. A tap expands or collapses it. */
export const FolderRow = memo(({ folder, count, unread, onMenu }: FolderRowProps) => {
  const { id, name, open } = folder
  const { badge } = useSkin()
  const row = useRef<View>(null)
  return (
    <View ref={row}>
      <Frost radius={16}>
        <Tap
          labelOverride={asIs(name)}
          expanded={open}
          onPress={() => subsLayout.toggleFolder(id)}
          onLongPress={() => onMenu(row.current, folder)}
          style={styles.folder}
        >
          <View style={[styles.icon, { backgroundColor: badge }]}>
            <Icon name="folder" size={26} color="skin.text" />
          </View>
          <Grow style={styles.texts}>
            <Shrink>
              <TaText
                raw
                wrap="ellipsis"
                style={{ family: 'cn', size: 14.5, weight: 600, color: 'skin.text' }}
              >
                {name}
              </TaText>
            </Shrink>
            <TaText
              wrap="nowrap"
              style={{ family: 'mono', size: 12, weight: 400, color: 'skin.sub' }}
            >
              {String(count)}
            </TaText>
          </Grow>
          {unread > 0 && <SkinBadge n={unread} label={unreadLabel(unread)} />}
          <Icon name={open ? 'chevronDown' : 'chev'} size={15} color="skin.chevron" />
        </Tap>
      </Frost>
    </View>
  )
})

const styles = StyleSheet.create({
  inFolder: { marginLeft: 20 },
  folder: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: SKIN_SPACE.rowY,
    paddingRight: 12,
  },
  icon: {
    width: 60,
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
  },
  texts: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
})
