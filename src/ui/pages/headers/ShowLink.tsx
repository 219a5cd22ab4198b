import { StyleSheet } from 'react-native'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { Tap, type TapProps } from '@/nav/tap'
import { Shrink } from '../../kit/shrink'

export type ShowLinkProps = {
  name: string
  tap: TapProps
  /** Lets a long name wrap instead of truncating it. */
  wrap?: boolean
}

/** A link from an item to its show. */
export const ShowLink = ({ name, tap, wrap }: ShowLinkProps) => (
  <Tap {...tap} hitSlop={SLOP} style={styles.link}>
    <Shrink>
      <TaText
        wrap={wrap ? 'wrap' : 'ellipsis'}
        style={{ family: 'jp', size: 13, weight: 500, color: 'text2' }}
      >
        {name}
      </TaText>
    </Shrink>
    <Icon name="chev" size={12} color="text2" />
  </Tap>
)

const SLOP = { top: 6, bottom: 6 }

const styles = StyleSheet.create({
  link: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 2,
    maxWidth: '100%',
    marginTop: 8,
  },
})
