import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { layout } from '@/design/tokens'
import { SkinDescription, SkinSection, SkinShowHeader } from '@/ui/pages/show'
import { SkinRound, SkinSubscribe } from '@/ui/pages/source-parts'
import { ListExtras, type PageProps } from './page-parts'
import { useSourceDescription } from './use-description'

export type TopProps = PageProps & {
  /** Shown below the source's name. */
  meta?: ReactNode
}

/** Everything above the list. */
export function SourceTop({ view, subscribeTap, moreTap, meta }: TopProps) {
  const { kind, art, title, author, subscribed, listTitle, count } = view
  const description = useSourceDescription(view)
  return (
    <>
      <View style={styles.bar}>
        <SkinRound icon="back" iconSize={22} tap={{ k: 'back' }} />
        <View style={styles.space} />
        {subscribed !== undefined && (
          <SkinSubscribe
            subscribed={subscribed}
            label={subscribed ? '已订阅' : '订阅'}
            tap={subscribeTap}
          />
        )}
        {moreTap && <SkinRound icon="more" tap={moreTap} />}
      </View>
      <SkinShowHeader art={art} title={title} author={author} meta={meta} />
      {description && (
        <View style={styles.description}>
          <SkinDescription {...description} />
        </View>
      )}
      <SkinSection
        title={listTitle}
        count={Number(count)}
        top={kind === 'local-folder' ? 28 : 20}
        trailing={<ListExtras view={view} skin />}
      />
    </>
  )
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: layout.topBar,
    marginBottom: 8,
    paddingHorizontal: 14,
  },
  space: { flex: 1 },
  description: { marginTop: 16, marginHorizontal: 20 },
})
