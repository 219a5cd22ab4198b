import type { ComponentType } from 'react'
import { usePageCode } from '@/nav/page-code'
import { Missing } from '../Missing'
import type { PageProps } from '../page-parts'
import { SourceContent } from '../SourceContent'
import { type ItemProps, ItemTile } from '../SourceItem'
import { SourcePage } from '../SourcePage'
import type { OpenedSource } from '../use-opened-source'
import { useDemoSource } from './demo-source'
import { demoTaps } from './demo-taps'
import { HeaderMeta } from './HeaderMeta'
import { RowAction } from './RowAction'

type Props = OpenedSource & { Content?: ComponentType<PageProps> }

/** A source of the demo world. Users who open its URL see it in the app's own look. */
export function ExampleSource({ id, Content = ExampleContent, ...page }: Props) {
  const view = useDemoSource(id)
  if (!view) return <Missing requested={page.requested} />
  return <SourcePage {...page} view={view} Content={Content} />
}

const ExampleContent = (props: PageProps) => (
  <SourceContent {...props} meta={<HeaderMeta view={props.view} />} Item={Item} />
)

function Item({ row, tint }: ItemProps) {
  const taps = demoTaps(row, usePageCode().code)
  const { action } = row
  return (
    <ItemTile
      row={row}
      tint={tint}
      taps={taps}
      trailing={action && <RowAction skin action={action} tap={taps.action} />}
    />
  )
}
