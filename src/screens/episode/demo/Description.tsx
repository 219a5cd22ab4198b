import { StyleSheet, View } from 'react-native'
import type { Family } from '@/design/text/faces'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import type { ControlTapProps } from '@/nav/tap'
import { TextButton } from '@/ui/kit/buttons'
import { Shrink } from '@/ui/kit/shrink'

type Props = {
  text: string
  /** Of the description's own language, or "cn" for its translation. */
  family?: Family
  /** How many lines are shown while it is folded. */
  lines?: number
  expanded?: boolean
  /** Without it, the text can't be folded. */
  expandTap?: ControlTapProps
  /** Always shows the whole text. */
  full?: boolean
  translateTap: ControlTapProps
  labels?: { expand?: string; collapse?: string; translate?: string }
  /** Stands at the right end, below the text. */
  note?: string
}

/** What an episode or a show says of itself. */
export function Description(props: Props) {
  const { text, family = 'jp', lines, expanded = false, full, expandTap, translateTap } = props
  const { labels: { expand = '展开', collapse = '收起', translate = '看中文' } = {}, note } = props
  const isWhole = full || expanded || lines === undefined
  return (
    <View>
      <TaText
        raw
        wrap={isWhole ? 'wrap' : { clamp: lines }}
        style={{ family, size: 14, weight: 400, lineHeight: 1.65, color: 'text' }}
      >
        {text}
      </TaText>
      <View style={styles.acts}>
        {!full && expandTap && (
          <TextButton
            label={expanded ? collapse : expand}
            icon="chevronDown"
            size={12}
            hitSlop={FOLD_SLOP}
            tap={{ ...expandTap, expanded }}
          />
        )}
        <TextButton label={translate} icon="translate" size={12} tap={translateTap} />
        {note && (
          <View style={styles.note}>
            <Shrink>
              <TaText wrap="ellipsis" style={{ ...typo.caption, color: 'text3' }}>
                {note}
              </TaText>
            </Shrink>
          </View>
        )}
      </View>
    </View>
  )
}

const FOLD_SLOP = { left: 1, right: 1 }

const styles = StyleSheet.create({
  acts: { flexDirection: 'row', alignItems: 'center', gap: 16, height: 28, marginTop: 4 },
  note: { flex: 1, flexDirection: 'row', justifyContent: 'flex-end' },
})
