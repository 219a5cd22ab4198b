import { StyleSheet, View } from 'react-native'
import {
  type ElsewhereLine,
  removeElsewhereLine,
  useElsewhereLines,
} from '@/account/elsewhere-lines'
import { db } from '@/core/db/open'
import { clockLabel } from '@/core/labels'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { layout } from '@/design/tokens'
import { go } from '@/nav/navigate-ops'
import { Tap } from '@/nav/tap'
import { Grow } from '@/ui/kit/list-rows'
import { SectionHeader } from '@/ui/kit/panel'
import { SkinGroup } from '@/ui/skin/frost-kit'

/** Lines of videos that were saved on other devices. Their texts are only there. */
export function ElsewhereLines() {
  const lines = useElsewhereLines()
  if (lines.length === 0) return null
  return (
    <>
      <SectionHeader title="别的设备上收的" count={lines.length} style={styles.section} />
      <SkinGroup accessibilityLabel="别的设备上收的句子">
        {lines.map(line => (
          <LineRow key={line.key} line={line} />
        ))}
      </SkinGroup>
    </>
  )
}

function LineRow({ line }: { line: ElsewhereLine }) {
  const { key, itemKey, title, index, startMs } = line
  const at = index === null ? {} : { at: String(index), ref: String(startMs) }
  return (
    <View style={styles.row}>
      <Grow>
        <Tap role="link" onPress={() => go('H22', { id: itemKey, ...at })} style={styles.line}>
          <TaText wrap="ellipsis" style={{ ...typo.listTitleJp, color: 'text' }}>
            {title}
          </TaText>
          <TaText style={{ ...typo.num12, color: 'text2' }}>{clockLabel(startMs / 1000)}</TaText>
        </Tap>
      </Grow>
      <Tap
        labelOverride={`取消收藏「${title}」`}
        onPress={() => removeElsewhereLine(db, key)}
        box={{ w: layout.hit, h: layout.hit }}
        style={styles.unsave}
      >
        <Icon name="saved" size={16} />
      </Tap>
    </View>
  )
}

const styles = StyleSheet.create({
  section: { marginTop: 24, marginBottom: 8, marginHorizontal: 20 },
  row: { flexDirection: 'row', alignItems: 'center', paddingLeft: 16, paddingRight: 4 },
  line: { gap: 4, paddingVertical: 10 },
  unsave: { alignItems: 'center', justifyContent: 'center' },
})
