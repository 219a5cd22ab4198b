import { StyleSheet, View } from 'react-native'
import { isJapanese } from '@/core/lang/packs'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { ControlKey } from '@/player/chrome/dock/ControlKey'
import { PlayButton, type RingSpec } from '@/player/chrome/dock/PlayButton'
import { PlayerDock } from '@/player/chrome/dock/PlayerDock'
import { speedText } from '@/player/model/format'
import { IconPill, RepeatIconPill, RepeatPill, TogglePill } from '@/player/parts/pills'
import { useNamedGroup } from '@/ui/kit/named-group'
import { SkinCounter } from '@/ui/pages/article'
import { counterLabel } from './labels'
import type { ArticleRow } from './types'
import type { ArticlePage } from './use-article-page'
import { repeatCountOf } from './use-reader'

type Props = { page: ArticlePage; row: ArticleRow }

/** Reads the article aloud, in every way that the user may want to hear it. */
export const Dock = (props: Props) =>
  props.page.isScene ? <SceneDock {...props} /> : <LiveDock {...props} />

function LiveDock({ page, row }: Props) {
  const { ui, act, settings, zhMode, view } = page
  const { autoPause, speed } = settings
  const isMasked = zhMode === 'masked'
  const ring = ringOf(page)
  return (
    <PlayerDock
      head={<SkinCounter no={row.index + 1} total={view.total} />}
      keys={
        <>
          <ControlKey
            icon="sentenceStop"
            saved={autoPause}
            tap={{ k: 'autoPause', labelOverride: '自动暂停', onPress: act.toggleAutoPause }}
          />
          <Keys page={page} row={row} ring={ring} saveLabel={row.saved ? '已收藏' : '收藏'} />
        </>
      }
      pills={[
        <>
          <RepeatIconPill {...repeatProps(page)} open={ui.overlay === 'picker'} />
          <IconPill
            label={`语速 ${speedText(speed)}`}
            value={speedText(speed)}
            on={ui.overlay === 'speed'}
            tap={{ k: 'speed', drawn: true, onPress: () => act.open('speed') }}
          />
          <IconPill
            icon="maskSecondary"
            label="遮中文"
            on={isMasked}
            tap={{ k: 'mask', onPress: () => act.toggleMask(isMasked) }}
          />
        </>,
      ]}
    />
  )
}

/** The same with the controls of the designed screens. */
function SceneDock({ page, row }: Props) {
  const { act, zhMode, view } = page
  const isMasked = zhMode === 'masked'
  return (
    <PlayerDock
      head={<SceneCounter row={row} total={view.total} />}
      keys={
        <>
          <ControlKey icon="replay" tap={{ k: 'replay', onPress: act.replay }} />
          <Keys page={page} row={row} saveLabel="收藏" />
        </>
      }
      pills={[
        <>
          <RepeatPill {...repeatProps(page)} />
          <TogglePill mono label="1.0×" on={false} tap={{ k: 'speed' }} />
          <TogglePill
            icon="maskSecondary"
            label="遮中文"
            on={isMasked}
            tap={{ k: 'mask', onPress: () => act.toggleMask(isMasked) }}
          />
        </>,
      ]}
    />
  )
}

type KeysProps = Props & { ring?: RingSpec; saveLabel: string }

function Keys({ page, row, ring, saveLabel }: KeysProps) {
  const { ui, act, view, actions } = page
  const { index, saved, cue } = row
  // Lines in other languages have nothing explained.
  const stop = isJapanese(cue.sourceLang) ? () => act.explain(index) : act.pause
  return (
    <>
      <ControlKey icon="prev" disabled={index === 0} tap={{ k: 'prev', onPress: act.prev }} />
      <PlayButton
        playing={ui.playing}
        ring={ring}
        pass={ring?.current}
        accessibilityLabel={ui.playing ? undefined : '朗读'}
        tap={{ k: 'pause', onPress: ui.playing ? stop : act.start }}
      />
      <ControlKey
        icon="next"
        disabled={index === view.lines.length - 1}
        tap={{ k: 'next', onPress: act.next }}
      />
      <ControlKey
        icon={saved ? 'saved' : 'unsaved'}
        label={saveLabel}
        saved={saved}
        tap={{ k: 'collect', onPress: () => actions.toggleSaved(view, row) }}
      />
    </>
  )
}

function repeatProps({ act, settings: { repeat, repeatCount } }: ArticlePage) {
  const count = repeatCountOf(repeatCount)
  return {
    on: repeat,
    count: count === 'inf' ? '∞' : count,
    toggleTap: { k: 'repeat', onPress: act.toggleRepeat },
    countTap: { k: 'repeat.count', onPress: () => act.open('picker') },
  } as const
}

/** Around the play button while lines are repeated. */
function ringOf({ ui, settings: { repeat, repeatCount } }: ArticlePage): RingSpec | undefined {
  if (!repeat || !ui.playing) return undefined
  const count = repeatCountOf(repeatCount)
  const total = count === 'inf' ? 1 : count
  const current = ui.pass + 1
  return { total, done: Math.min(current, total), current }
}

function SceneCounter({ row, total }: { row: ArticleRow; total: number }) {
  const named = useNamedGroup(`读到第 ${row.no} 句，共 ${total} 句`)
  return (
    <View {...named} style={styles.counter}>
      <TaText wrap="nowrap" align="center" style={{ ...typo.num11, color: 'text3' }}>
        {counterLabel(Number(row.no), total)}
      </TaText>
    </View>
  )
}

const styles = StyleSheet.create({ counter: { height: 16, justifyContent: 'center' } })
