import { type ReactNode, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import type { ArtName } from '@/design/art/Art'
import { artOf } from '@/design/art/art-spec'
import { ART } from '@/design/art/generated/art'
import { SourceArt } from '@/design/art/SourceArt'
import { icons } from '@/design/icons/generated/icons'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'

const SITE = { char: '暮', bg: '#3F4B43', fg: '#E8EEE6', shape: 'square' }
const CHANNEL = { char: '結', bg: '#5A4A6E', fg: '#F1E9F7', shape: 'circle' }
const COVER = 'https://picture.example/blue.png'
const THUMB = 'https://picture.example/wide.png'
const GONE = 'https://picture.example/gone.png'

/** Every icon and built-in picture, and the placeholders for missing ones. */
export function IconsAndArt() {
  const { c } = useTheme()
  const [uri, setUri] = useState(GONE)
  return (
    <ScrollView style={{ backgroundColor: c.bg }} contentContainerStyle={styles.page}>
      <Row>
        {(Object.keys(icons) as IconName[]).map(name => (
          <View key={name} style={styles.icon} testID={`icon.${name}`}>
            <Icon name={name} size={24} />
            <TaText
              wrap="nowrap"
              raw
              style={{ family: 'sys', size: 8, weight: 400, lineHeight: 1.4, color: 'text3' }}
            >
              {name}
            </TaText>
          </View>
        ))}
        <Icon name="chevronDown" size={24} rotate={180} color="text3" />
      </Row>
      {(Object.keys(ART) as ArtName[]).map(name => (
        <Row key={name} testID={name}>
          {Object.keys(ART[name]).map(size => {
            const [width, height] = size.split('x').map(Number) as [number, number]
            return <SourceArt key={size} {...artOf({ art: name }, width, height)} />
          })}
        </Row>
      ))}
      <Row testID="stand-ins">
        {[18, 44, 72, 96].map(size => (
          <SourceArt key={size} {...artOf(SITE, size)} />
        ))}
        {[44, 52, 80].map(size => (
          <SourceArt key={size} {...artOf(CHANNEL, size)} />
        ))}
        <SourceArt {...artOf({ folder: true }, 52)} />
        <SourceArt {...artOf({ folder: true }, 96)} />
        <SourceArt kind="missing" size={52} />
      </Row>
      <Row testID="remote">
        <SourceArt {...artOf({ uri: COVER }, 96)} />
        <SourceArt {...artOf({ uri: THUMB }, 104, 58)} />
        <SourceArt {...artOf({ uri: GONE }, 104, 58)} />
        <SourceArt {...artOf({ uri: GONE }, 52, 52, SITE)} />
        <View testID="changing" onPointerUp={() => setUri(COVER)}>
          <SourceArt {...artOf({ uri }, 52)} />
        </View>
      </Row>
    </ScrollView>
  )
}

const Row = ({ testID, children }: { testID?: string; children: ReactNode }) => (
  <View testID={testID} style={styles.row}>
    {children}
  </View>
)

const styles = StyleSheet.create({
  page: { padding: 16, gap: 16 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
  icon: { width: 50, alignItems: 'center', gap: 4 },
})
