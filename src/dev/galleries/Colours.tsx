import { StyleSheet, View } from 'react-native'
import { contrast, flatten } from '@/design/color'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { cardPalette, deckPalette, fixed, mediaPalette, skinPalette } from '@/design/tokens'
import { Sample } from './parts'

const isColor = (value: string) => /^(#|rgba\()/.test(value)

/** Shows every colour of the theme on its intended background. */
export function Colours() {
  const { name, c } = useTheme()
  const skin = skinPalette[name]
  return (
    <>
      <Swatches group="" colors={c} background={c.bg} />
      <Swatches group="skin" colors={skin} background={skin.bg} />
      <Swatches group="deck" colors={deckPalette[name]} background={skin.bg} />
      <Swatches group="card" colors={cardPalette} background={cardPalette.paper} />
      <Swatches group="media" colors={mediaPalette} background={mediaPalette.ytBg} />
      <Swatches group="fixed" colors={fixed} background={c.bg} />
    </>
  )
}

function Swatches(props: { group: string; colors: Record<string, string>; background: string }) {
  const { group, colors, background } = props
  return (
    <Sample name={group || 'palette'}>
      <View style={[styles.background, { backgroundColor: background }]}>
        {Object.keys(colors)
          .filter(key => isColor(colors[key]!))
          .map(key => {
            const color = colors[key]!
            const isLight = contrast(fixed.black, flatten(color, background)) > 8
            return (
              <View key={key} style={[styles.swatch, { backgroundColor: color }]}>
                <TaText
                  raw
                  wrap="ellipsis"
                  colorValue={isLight ? fixed.black : fixed.white}
                  style={{ ...typo.num11, size: 9 }}
                >
                  {key}
                </TaText>
              </View>
            )
          })}
      </View>
    </Sample>
  )
}

const styles = StyleSheet.create({
  background: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, padding: 8, borderRadius: 12 },
  swatch: { width: 80, height: 40, borderRadius: 6, padding: 4, justifyContent: 'flex-end' },
})
