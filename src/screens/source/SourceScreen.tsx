import { useState } from 'react'
import { LOCAL_SOURCE } from '@/books/local/media-file'
import { useLocalFolder } from '@/books/local/source-view'
import { isDemoId } from '@/core/state/demo-ids'
import { useScene } from '@/core/state/frozen'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { asksToUnsubscribe } from './codes'
import { useDemoSource } from './demo/demo-source'
import { LiveSource } from './LiveSource'
import { Missing } from './Missing'
import { SourcePage } from './SourcePage'

/** A show, a site, a channel or a folder, with what it holds. */
export function SourceScreen() {
  const requested = useRequestedCode('source')
  const { id = '', overlay } = usePageParams<{ id: string; overlay?: string }>()
  const [asksAtStart] = useState(overlay === 'unsub' || asksToUnsubscribe(requested))
  const isScene = useScene()
  const LibrarySource = id === LOCAL_SOURCE ? LocalFolder : LiveSource
  const Source = isScene || isDemoId(id) ? DemoSource : LibrarySource
  return <Source id={id} requested={requested} asksAtStart={asksAtStart} />
}

const LocalFolder = ({ requested }: Parameters<typeof LiveSource>[0]) => (
  <SourcePage view={useLocalFolder()} requested={requested} asksAtStart={false} />
)

function DemoSource({ id, ...page }: Parameters<typeof LiveSource>[0]) {
  const view = useDemoSource(id)
  if (!view) return <Missing requested={page.requested} />
  return <SourcePage {...page} view={view} />
}
