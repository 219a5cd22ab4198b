import { useCallback, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getWord } from '@/core/db/accessors/saved'
import { db } from '@/core/db/open'
import { useStudyLang } from '@/core/lang/current'
import { isJapanese } from '@/core/lang/packs'
import { useSettings } from '@/core/settings/settings'
import { useScene } from '@/core/state/frozen'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { type TypoSpec, typo } from '@/design/text/typo'
import { Tap } from '@/nav/tap'
import { LongRows } from '@/ui/kit/long-rows'
import { useNamedGroup } from '@/ui/kit/named-group'
import { Panel } from '@/ui/kit/panel'
import { FilterChip } from '@/ui/kit/tags'
import { SkinChip, SkinGroup } from '@/ui/skin/frost-kit'
import type { Overlay } from '../codes'
import { toggleWordSort, unsaveWord, useWordBook, WORD_SORT_LABEL } from '../model/word-book'
import type { SavedWordView } from '../model/word-view'
import { NothingSaved } from '../NothingSaved'
import { useSavedUi } from '../saved-ui'
import { UnsaveSheet } from '../UnsaveSheet'
import { useOverlayTarget } from '../use-overlay-target'
import { type KeptWordProps, KeptWordSheet } from './KeptWordSheet'
import { WordRow } from './WordRow'

const TYPES = [
  ['all', '全部'],
  ['word', '词'],
  ['point', '口语点'],
] as const

const ROW = 67
const FIGURE: TypoSpec = { ...typo.num12, color: 'text2' }

type Props = {
  overlay: Overlay
  setOverlay: (overlay: Overlay) => void
}

/** The words and speech points that the user has saved. */
export function WordBook({ overlay, setOverlay }: Props) {
  const isScene = useScene()
  const { type, word: picked } = useSavedUi()
  const { synced, counts, phone, plugin, rows } = useWordBook(type)
  // Other languages have words alone.
  const hasPoints = isJapanese(useStudyLang()) || counts.point > 0 || type !== 'all'
  const chips = useNamedGroup('按类型筛选')
  const close = useCallback(() => setOverlay(null), [setOverlay])
  const target = useOverlayTarget({
    rows,
    picked,
    designed: rows[0],
    isOpen: overlay === 'unsave',
    onClose: close,
  })
  const [opened, setOpened] = useState<Pick<KeptWordProps, 'word' | 'kind'> | null>(null)
  const Chip = isScene ? FilterChip : SkinChip
  const Group = isScene ? Panel : SkinGroup

  const askToUnsave = useCallback(
    ({ key }: SavedWordView) => {
      useSavedUi.setState({ word: key })
      setOverlay('unsave')
    },
    [setOverlay],
  )
  const lookUp = useCallback(({ key, kind }: SavedWordView) => {
    const word = getWord(db, key)
    if (word) setOpened({ word, kind })
  }, [])
  return (
    <>
      {synced && (
        <View style={styles.synced}>
          <Icon name="synced" size={14} color="text2" />
          <TaText style={{ ...typo.caption, color: 'text2' }}>{synced}</TaText>
        </View>
      )}
      {hasPoints && (
        <View {...chips} style={styles.chips}>
          {TYPES.map(([key, label]) => (
            <Chip
              key={key}
              label={label}
              count={counts[key]}
              on={key === type}
              tap={{ k: `type.${key}`, onPress: () => useSavedUi.setState({ type: key }) }}
            />
          ))}
        </View>
      )}
      <View style={styles.figures}>
        <TaText
          style={{ ...typo.caption, color: 'text2' }}
          runs={[
            { kind: 'text', text: 'App ' },
            { kind: 'text', text: String(phone), style: FIGURE },
            { kind: 'text', text: ' · 插件 ' },
            { kind: 'text', text: String(plugin), style: FIGURE },
          ]}
        />
        <SortButton />
      </View>
      {rows.length > 0 && (
        <Group accessibilityLabel="单词">
          <LongRows
            rows={rows}
            keyOf={({ key }) => key}
            rowHeight={ROW}
            renderRow={(word, i) => (
              <WordRow
                word={word}
                index={i}
                onUnsave={askToUnsave}
                onLookUp={lookUp}
                divider={isScene && i < rows.length - 1}
              />
            )}
          />
        </Group>
      )}
      {!isScene && counts.all === 0 && <NothingSaved />}
      {opened && <KeptWordSheet {...opened} onClose={() => setOpened(null)} />}
      {overlay === 'unsave' && target && (
        <UnsaveSheet
          title="取消收藏这个词？"
          line="插件和别的设备上也会一起删掉。"
          onUnsave={() => {
            unsaveWord(target)
            useSavedUi.setState({ word: null })
          }}
          onClose={close}
        />
      )}
    </>
  )
}

function SortButton() {
  const isScene = useScene()
  const chosen = useSettings(({ s }) => s.wordSort)
  const byReading = isJapanese(useStudyLang()) ? 'kana' : 'letters'
  const label = WORD_SORT_LABEL[isScene || chosen === 'time' ? 'time' : byReading]
  const live = { drawn: true, labelOverride: `排序：${label}，点开换`, onPress: toggleWordSort }
  return (
    <Tap k="sort" {...(!isScene && live)} hitSlop={14} style={styles.sort}>
      <Icon name="sort" size={13} color="text2" />
      <TaText wrap="nowrap" style={{ ...typo.caption, color: 'text2' }}>
        {label}
      </TaText>
      <Icon name="chevronDown" size={11} color="text2" />
    </Tap>
  )
}

const styles = StyleSheet.create({
  synced: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    marginTop: 12,
    marginHorizontal: 20,
  },
  chips: { flexDirection: 'row', gap: 8, marginTop: 14, marginHorizontal: 16 },
  figures: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginTop: 15,
    marginBottom: 18,
    marginHorizontal: 20,
  },
  sort: { flexDirection: 'row', alignItems: 'center', gap: 4 },
})
