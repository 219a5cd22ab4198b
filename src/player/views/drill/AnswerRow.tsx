import { StyleSheet, View } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { Tap } from '@/nav/tap'
import type { UnitAnswer } from '@/study/typing/typed-line-view'

/** Shows how to type the unit that the user is stuck at. */
export function AnswerRow({ unit, keys, flick, note }: Omit<UnitAnswer, 'light'>) {
  const { c } = useTheme()
  const extras = [flick && `九宫格 ${flick}`, note].filter(Boolean)
  const label = [`${unit} 按 ${[...keys].join(' ')}`, ...extras].join('，')
  return (
    <View accessible aria-label={useAccessibilityLabel(label)} style={styles.row}>
      <TaText raw wrap="nowrap" style={{ family: 'jp', size: 15, weight: 600, color: 'text2' }}>
        {unit}
      </TaText>
      <View style={styles.keys}>
        {[...keys].map((key, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a key can occur twice
          <View key={index} style={[styles.cap, { backgroundColor: c.primary }]}>
            <TaText
              raw
              wrap="nowrap"
              style={{ family: 'mono', size: 16, weight: 400, color: 'onPrimary' }}
            >
              {key === '-' ? 'ー' : key}
            </TaText>
          </View>
        ))}
      </View>
      {flick && (
        <View style={[styles.flick, { borderColor: c.primary }]}>
          <TaText raw wrap="nowrap" style={{ family: 'jp', size: 15, weight: 400, color: 'text' }}>
            {flick}
          </TaText>
        </View>
      )}
      {note && (
        <TaText style={{ family: 'cn', size: 12, weight: 400, color: 'text3' }}>{note}</TaText>
      )}
    </View>
  )
}

type StuckProps = { stuck: readonly string[]; onPress(): void }

/** Lists the units that the user had to be shown in this line. */
export function StuckRow({ stuck, onPress }: StuckProps) {
  const units = stuck.join('、')
  return (
    <Tap labelOverride={`这句卡住：${units}，看打法`} onPress={onPress} style={styles.stuck}>
      <TaText style={{ family: 'cn', size: 13, weight: 400, color: 'text3' }}>这句卡住</TaText>
      <View style={styles.units}>
        <TaText raw style={{ family: 'jp', size: 15, weight: 600, color: 'text2' }}>
          {units}
        </TaText>
      </View>
      <Icon name="explain" size={16} color="text3" />
    </Tap>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
  },
  keys: { flexDirection: 'row', gap: 4 },
  cap: {
    alignItems: 'center',
    justifyContent: 'center',
    minWidth: 28,
    height: 28,
    paddingHorizontal: 6,
    borderRadius: 6,
  },
  flick: {
    justifyContent: 'center',
    height: 28,
    paddingHorizontal: 8,
    borderWidth: 1,
    borderRadius: 6,
  },
  stuck: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 44,
  },
  units: { flexShrink: 1 },
})
