import { StyleSheet, View } from 'react-native'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import type { ControlTapProps } from '@/nav/tap'
import { Button } from '@/ui/kit/buttons'
import { Panel } from '@/ui/kit/panel'
import { SkinButton } from '@/ui/pages/episode'
import { Frost, SKIN_RADIUS } from '@/ui/skin/surfaces'

type Props = {
  title: string
  body: string
  action: { icon: IconName; label: string; tap: ControlTapProps }
  /** The frosted look. */
  skin?: boolean
}

/** Says that there is no more of an article, and what can be done about it. */
export function SummaryNotice({ title, body, action, skin }: Props) {
  const text = (
    <>
      <TaText style={{ ...typo.body, weight: 700, color: skin ? 'skin.text' : 'text' }}>
        {title}
      </TaText>
      <TaText style={{ ...typo.aside, color: skin ? 'skin.sub' : 'text2' }}>{body}</TaText>
    </>
  )
  if (skin) {
    return (
      <Frost radius={SKIN_RADIUS.bigCard} accessibilityLabel={title} style={styles.card}>
        <View style={styles.row}>
          <Icon name="summaryOnly" size={20} color="skin.text" />
          <View style={styles.text}>{text}</View>
        </View>
        <View style={styles.button}>
          <SkinButton solid {...action} />
        </View>
      </Frost>
    )
  }
  return (
    <Panel accessibilityLabel={title} padding={[16, 12]} style={styles.panel}>
      <View style={[styles.row, styles.plainRow]}>
        <Icon name="summaryOnly" size={20} color="text2" />
        <View style={styles.text}>
          {text}
          <View style={styles.button}>
            <Button variant="primary" height={34} {...action} />
          </View>
        </View>
      </View>
    </Panel>
  )
}

const styles = StyleSheet.create({
  card: { marginTop: 20, marginHorizontal: 14, padding: 18 },
  panel: { marginTop: 24 },
  row: { flexDirection: 'row', gap: 12 },
  plainRow: { gap: 8 },
  text: { flex: 1, gap: 8, minWidth: 0 },
  button: { flexDirection: 'row', marginTop: 12 },
})
