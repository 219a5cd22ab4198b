import { StyleSheet, View } from 'react-native'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { FULL_TEXT_FAIL_TEXT } from '@/feeds/articles/full-text'
import type { ControlTapProps } from '@/nav/tap'
import { Button } from '@/ui/kit/buttons'
import { Panel } from '@/ui/kit/panel'

/** The notice about a missing full text, as designed. */
export const SummaryNotice = ({ origin }: { origin: ControlTapProps }) => (
  <Panel accessibilityLabel={TITLE} padding={[16, 12]} style={styles.panel}>
    <View style={styles.row}>
      <Icon name="summaryOnly" size={20} color="text2" />
      <View style={styles.text}>
        <TaText style={{ ...typo.body, weight: 700, color: 'text' }}>{TITLE}</TaText>
        <TaText style={{ ...typo.aside, color: 'text2' }}>{FULL_TEXT_FAIL_TEXT.closed}</TaText>
        <View style={styles.button}>
          <Button variant="primary" height={34} icon="external" label="打开原网页" tap={origin} />
        </View>
      </View>
    </View>
  </Panel>
)

const TITLE = '这篇只有摘要'

const styles = StyleSheet.create({
  panel: { marginTop: 24 },
  row: { flexDirection: 'row', gap: 8 },
  text: { flex: 1, gap: 8, minWidth: 0 },
  button: { flexDirection: 'row', marginTop: 12 },
})
