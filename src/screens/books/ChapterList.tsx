import type { ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { Panel, SectionHeader } from '@/ui/kit/panel'
import { StatusNote } from '@/ui/kit/status-note'
import { failureText } from './model/labels'
import type { Loaded } from './model/use-loaded'

type Props<T> = {
  title: string
  loaded: Loaded<T>
  /** Returns the number with its unit, or an empty string for none. */
  countOf: (value: T) => string
  failedText: string
  children: (value: T) => ReactNode
}

/** A list of chapters, or the reason why there are none. */
export function ChapterList<T>({ title, loaded, countOf, failedText, children }: Props<T>) {
  const count = loaded.state === 'ready' ? countOf(loaded.value) : ''
  return (
    <>
      <SectionHeader
        title={title}
        trailing={
          count !== '' && <TaText style={{ ...typo.caption, color: 'text3' }}>{count}</TaText>
        }
        style={styles.title}
      />
      {loaded.state === 'loading' && <StatusNote text="正在取…" />}
      {loaded.state === 'failed' && (
        <StatusNote text={failedText} detail={failureText(loaded.failure)} onRetry={loaded.retry} />
      )}
      {loaded.state === 'ready' && (
        <Panel accessibilityLabel={title}>{children(loaded.value)}</Panel>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  title: { marginTop: 24, marginHorizontal: 20, marginBottom: 8 },
})
