import { StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { MaybeTap } from '@/ui/kit/maybe-tap'

type Props = { title: string; body: string; link?: string; onPress?: () => void }

/** A message shown instead of the video's picture. */
export const FrameMessage = ({ title, body, link, onPress }: Props) => (
  <View style={styles.message}>
    <TaText align="center" style={{ family: 'cn', size: 15, weight: 600, color: 'fixed.white' }}>
      {title}
    </TaText>
    <TaText align="center" style={{ ...typo.caption, lineHeight: 1.5, color: 'media.text70' }}>
      {body}
    </TaText>
    {link && (
      <MaybeTap tap={onPress && { label: link, onPress, hitSlop: 14 }}>
        <View testID="video.errorLink" style={styles.link}>
          <TaText style={{ ...typo.caption, color: 'fixed.white' }}>{link}</TaText>
        </View>
      </MaybeTap>
    )}
  </View>
)

const styles = StyleSheet.create({
  message: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 28,
  },
  link: { marginTop: 4, paddingBottom: 2, borderBottomWidth: 1, borderBottomColor: '#FFFFFF' },
})
