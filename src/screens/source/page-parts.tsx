import { StyleSheet, View } from 'react-native'
import { studyingJapanese } from '@/core/lang/current'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import type { SourceView } from '@/feeds/source/types'
import type { ScreenCode } from '@/nav/codes'
import type { ControlTapProps } from '@/nav/tap'
import { HelpButton } from '@/ui/kit/help-button'
import { DemoBadge } from '@/ui/kit/screen'
import { Shrink } from '@/ui/kit/shrink'
import { Tag } from '@/ui/kit/tags'

// What both looks of a source's page share.

export type PageProps = {
  view: SourceView
  code: ScreenCode
  subscribeTap: ControlTapProps
  /** None where the menu would be empty. */
  moreTap?: ControlTapProps
}

/** The facts below a source's name. */
export const HeaderMeta = ({ level, text }: { level?: string; text?: string }) =>
  (level || text) && (
    <View style={styles.meta}>
      {level && <Tag kind="level" text={level} />}
      {text && (
        <Shrink>
          <TaText style={{ ...typo.caption, color: 'text2' }}>{text}</TaText>
        </Shrink>
      )}
    </View>
  )

export const ListMarks = ({ view: { demo, listTip }, skin }: { view: SourceView; skin?: true }) => (
  <View style={styles.marks}>
    {demo && <DemoBadge />}
    {listTip && (
      <HelpButton
        skin={skin}
        size={22}
        placement="end"
        tip={listTip}
        // The designed control has a tip of its own, which is about Japanese.
        tap={{ ...(studyingJapanese() && { k: 'help.list' }), label: '视频有哪些限制' }}
      />
    )}
  </View>
)

const styles = StyleSheet.create({
  meta: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  marks: { flexDirection: 'row', alignItems: 'center', gap: 8 },
})
