import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import Svg, { Path } from 'react-native-svg'
import { HOME_URL } from '@/core/net/home'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { opacity } from '@/design/tokens'
import { qrOf } from './qr-path'

// Marks in the corner of a share card. Sizes are in pixels of the finished picture.

/** Links to the app's home page. White on every card, so that cameras can read it. */
export function Qr() {
  const { color } = useTheme()
  const [{ path, side }] = useState(() => qrOf(HOME_URL))
  const colors = { borderColor: color('card.ink12'), backgroundColor: color('fixed.white') }
  return (
    <View
      accessible
      role="img"
      aria-label={useAccessibilityLabel(QR_LABEL)}
      style={[styles.qr, colors]}
    >
      <Svg width={128} height={128} viewBox={`0 0 ${side} ${side}`}>
        <Path d={path} fill={color('card.ink')} />
      </Svg>
    </View>
  )
}

const QR_LABEL = '二维码：打开 Tavolin 官网'

/** The app's name in Japanese, as a red seal. */
export function Seal() {
  const { color } = useTheme()
  return (
    <View style={[styles.seal, { borderColor: color('card.seal') }]}>
      {['小', '桌'].map(character => (
        <TaText
          key={character}
          raw
          style={{
            family: 'jpSerif',
            size: 48,
            weight: 700,
            lineHeight: 1.1,
            color: 'card.seal',
          }}
        >
          {character}
        </TaText>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  qr: { flexShrink: 0, width: 148, height: 148, padding: 8, borderWidth: 2, borderRadius: 12 },
  seal: {
    flexShrink: 0,
    width: 132,
    height: 132,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 5,
    borderRadius: 8,
    opacity: opacity.seal,
    transform: [{ rotate: '-3deg' }],
  },
})
