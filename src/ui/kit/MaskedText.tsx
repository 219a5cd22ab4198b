import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { type ControlTapProps, Tap } from '@/nav/tap'

export const MASK_LABEL = '点一下看中文'

type Props = {
  /** Removes the mask: the caller then renders the line without `MaskedText`. */
  tap: ControlTapProps
  children: ReactNode
}

/** Covers a Chinese line until the user taps it. The line keeps its height. */
export function MaskedText({ tap, children }: Props) {
  const { c } = useTheme()
  return (
    <Tap {...tap} label={MASK_LABEL}>
      <View testID="masked.content" aria-hidden style={styles.content}>
        {children}
      </View>
      <View style={styles.over}>
        <View
          testID="masked.pill"
          style={[styles.pill, { backgroundColor: c.maskFill, borderColor: c.track }]}
        >
          <Icon name="maskSecondary" size={14} />
          <TaText wrap="nowrap" style={{ ...typo.caption, color: 'text' }}>
            {MASK_LABEL}
          </TaText>
        </View>
      </View>
    </Tap>
  )
}

const styles = StyleSheet.create({
  content: { opacity: 0.035, pointerEvents: 'none' },
  over: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 32,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 15,
  },
})
