import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import type { SourceView } from '@/feeds/source/types'
import { Shrink } from '@/ui/kit/shrink'
import { Tag } from '@/ui/kit/tags'

/** Level and facts, shown below a source's name. */
export const HeaderMeta = ({ view: { level, meta } }: { view: SourceView }) =>
  (level || meta) && (
    <View style={styles.meta}>
      {level && <Tag kind="level" text={level} />}
      {meta && (
        <Shrink>
          <TaText style={{ ...typo.caption, color: 'text2' }}>{meta}</TaText>
        </Shrink>
      )}
    </View>
  )

const styles = StyleSheet.create({
  meta: { flexDirection: 'row', alignItems: 'center', gap: 8 },
})
