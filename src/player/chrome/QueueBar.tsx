import { StyleSheet, View } from 'react-native'
import { Icon } from '@/design/icons/Icon'
import { BaselineRow } from '@/design/text/BaselineRow'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { Tap, targetOf } from '@/nav/tap'
import type { PlayerProps } from '../types'

/** Heads a run through the newly saved lines, with a button that returns to the item. */
export function QueueBar({ view, act, tap }: PlayerProps) {
  const { c } = useTheme()
  if (!view.queue) return null
  const { at, total, resumeNo } = view.queue
  return (
    <View style={styles.bar}>
      <View style={styles.place}>
        <Icon name="saved" size={15} />
        <BaselineRow gap={8}>
          <TaText wrap="nowrap" style={{ ...typo.caption13, color: 'text' }}>
            新收的
          </TaText>
          <TaText
            raw
            wrap="nowrap"
            style={{ family: 'mono', size: 13, weight: 600, color: 'text' }}
          >
            {`${Math.min(at + 1, total)} / ${total}`}
          </TaText>
        </BaselineRow>
      </View>
      <Tap {...tap('queue.resume', act.leaveQueue)} box={targetOf(PILL)} style={styles.target}>
        <View style={[styles.pill, { borderColor: c.outline }]}>
          <Icon name="play" size={13} />
          <TaText
            wrap="nowrap"
            style={{ ...typo.caption, color: 'text' }}
            runs={[
              { kind: 'text', text: '回到 ' },
              { kind: 'text', text: resumeNo, style: { family: 'mono' } },
              { kind: 'text', text: ' 接着听' },
            ]}
          />
        </View>
      </Tap>
    </View>
  )
}

const PILL = 30

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    height: 40,
    marginTop: 4,
    marginHorizontal: 16,
  },
  place: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  target: { justifyContent: 'center' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: PILL,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: PILL / 2,
  },
})
