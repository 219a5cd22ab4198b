import { memo } from 'react'
import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import type { ControlTapProps } from '@/nav/tap'
import { MaskedText } from '@/ui/kit/MaskedText'
import { MaybeTap } from '@/ui/kit/maybe-tap'
import { StackedFlow } from '@/ui/kit/StackedFlow'
import type { StackedToken } from '@/ui/transcript/tokens'
import { SavedMark } from './SavedMark'

type Props = {
  no: string
  saved: boolean
  /** The sentence being read. */
  current: boolean
  tokens: readonly StackedToken[]
  /** What a tap on a word does, if anything. */
  wordTap?: (index: number) => ControlTapProps | null | undefined
  zh?: string
  /** Covers the Chinese line until it is tapped. */
  maskTap?: ControlTapProps
  tap?: ControlTapProps
  divider?: boolean
  /** Names all that the row shows: as long as it is the same, the row isn't drawn again. */
  memoKey?: string
}

/** A sentence of an article. */
export const ArticleLine = memo(
  function ArticleLine(props: Props) {
    const { no, saved, current, tokens, wordTap, zh, maskTap, tap, divider = true } = props
    const { c } = useTheme()
    const row = {
      backgroundColor: current ? c.divider : undefined,
      borderBottomWidth: divider ? 1 : 0,
      borderBottomColor: current ? c.line : c.divider,
    }
    const gutter = {
      backgroundColor: current ? c.gutterCurrent : c.gutter,
      borderRightColor: c.line,
    }
    const chinese = zh !== undefined && (
      <TaText raw style={{ ...typo.zhLine, color: 'text2' }}>
        {zh}
      </TaText>
    )
    return (
      <MaybeTap tap={tap}>
        <View style={[styles.row, row]}>
          <View style={[styles.gutter, gutter]}>
            <TaText raw wrap="nowrap" style={{ ...typo.num11, color: current ? 'text' : 'text3' }}>
              {no}
            </TaText>
            {saved && <SavedMark size={11} color="text2" />}
          </View>
          <View style={styles.body}>
            <StackedFlow scale="article" tokens={tokens} wordTap={wordTap} />
            {chinese && (
              <View style={styles.chinese}>
                {maskTap ? <MaskedText tap={maskTap}>{chinese}</MaskedText> : chinese}
              </View>
            )}
          </View>
        </View>
      </MaybeTap>
    )
  },
  (before, after) => before.memoKey !== undefined && before.memoKey === after.memoKey,
)

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  gutter: {
    width: 40,
    alignItems: 'flex-end',
    paddingVertical: 8,
    paddingRight: 8,
    borderRightWidth: 1,
  },
  body: { flex: 1, minWidth: 0, paddingVertical: 8, paddingHorizontal: 12 },
  chinese: { marginTop: 8 },
})
