import { StyleSheet } from 'react-native'
import type { ItemKey } from '@/core/db/keys'
import { bumpCaptionsRev } from '@/transcripts/captions'
import { Button } from '@/ui/kit/buttons'
import { NoticeCard } from '@/ui/kit/overlays/notice-card'

/** In place of speech points, for which an item's lines or their readings couldn't be had. */
export const LostLines = ({ itemKey }: { itemKey: ItemKey }) => (
  <NoticeCard
    icon="failed"
    title="连不上，检查网络"
    action={
      <Button
        label="重试"
        height={40}
        variant="outline"
        tap={{ chromeID: 'lines.again', onPress: () => bumpCaptionsRev(itemKey) }}
      />
    }
    style={styles.card}
  />
)

const styles = StyleSheet.create({ card: { marginTop: 96 } })
