import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { CodeGate } from '@/ui/pages/code-gate'
import { CardPage } from './CardPage'
import { type CardParams, isExample, useCard } from './card-views'
import { DemoCard } from './demo/DemoCard'
import { GoneCard } from './GoneCard'

/** The share card of a line, or a card that the user has written. */
export function CardScreen() {
  const params = usePageParams<CardParams>()
  return isExample(params) ? <DemoCard isExample /> : <OwnCard {...params} />
}

function OwnCard({ line, content }: CardParams) {
  const requested = useRequestedCode('card')
  const { face, isGone } = useCard(content ? undefined : line)
  const code = content ? 'H47' : 'H44'
  if (isGone) return <GoneCard code={code} requested={requested} />
  return (
    <CodeGate code={code} requested={requested}>
      <CardPage code={code} line={line} content={content} face={face} />
    </CodeGate>
  )
}
