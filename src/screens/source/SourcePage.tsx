import { type ComponentType, useState } from 'react'
import { asIs } from '@/core/ui-lang/ui-lang'
import type { SourceView } from '@/feeds/source/types'
import type { ScreenCode } from '@/nav/codes'
import { returnTo } from '@/nav/navigate-ops'
import { SwitchTaker } from '@/nav/page-code'
import { ConfirmSheet } from '@/ui/kit/overlays/bottom-sheet'
import { type MoreItem, MoreMenu } from '@/ui/kit/overlays/more-menu'
import { CodeGate } from '@/ui/pages/code-gate'
import { OverTabs } from '@/ui/skin/frost-kit'
import { asksToUnsubscribe, screenOf } from './codes'
import type { PageProps } from './page-parts'
import { SourceContent } from './SourceContent'

type Props = {
  view: SourceView
  requested: ScreenCode | null
  /** Whether to open with the question about unsubscribing. */
  asksAtStart: boolean
  /**
   * Returns the menu's items. `ask` opens the question about unsubscribing. Demo sources have no
   * menu.
   */
  menuOf?: (ask: () => void) => readonly MoreItem[]
  onSubscribe?: () => void
  onUnsubscribe?: () => void
  Content?: ComponentType<PageProps>
}

/** The page of a show, a site, a channel or a folder. */
export function SourcePage(props: Props) {
  const { view, requested, asksAtStart, menuOf, onSubscribe, onUnsubscribe } = props
  const { Content = SourceContent } = props
  const [isAsked, setIsAsked] = useState(asksAtStart)
  const [isMenuOpen, setIsMenuOpen] = useState(false)
  const isAsking = isAsked && view.subscribed === true
  const code = screenOf(view.kind, isAsking)
  const items = menuOf?.(() => setIsAsked(true))
  return (
    <CodeGate code={code} requested={requested}>
      <SwitchTaker
        route="source"
        code={code}
        onSwitch={next => setIsAsked(asksToUnsubscribe(next))}
      />
      <Content
        view={view}
        code={code}
        subscribeTap={{ k: 'subscribed', onPress: onSubscribe }}
        moreTap={
          items?.length === 0
            ? undefined
            : { k: 'more', drawn: items !== undefined, onPress: () => setIsMenuOpen(true) }
        }
      />
      {items && isMenuOpen && <MoreMenu items={items} onClose={() => setIsMenuOpen(false)} />}
      {isAsking && (
        <Question view={view} onUnsubscribe={onUnsubscribe} onClose={() => setIsAsked(false)} />
      )}
    </CodeGate>
  )
}

type QuestionProps = Pick<Props, 'view' | 'onUnsubscribe'> & { onClose: () => void }

/**
 * The question before unsubscribing. Its controls lead back to the page's own code, which closes
 * it.
 */
function Question({ view, onUnsubscribe, onClose }: QuestionProps) {
  const { title, unsub } = view
  function unsubscribe(): void {
    // Must come first: a page that was left doesn't re-render until it is shown again.
    onClose()
    // Leaves the page, because its tab would otherwise still show the source.
    returnTo('H49')
    onUnsubscribe?.()
  }
  return (
    <OverTabs onClose={onClose}>
      <ConfirmSheet
        title={unsub.title}
        titleJp={title}
        lines={unsub.lines}
        scrimTap={{ k: 'unsub.scrim', labelOverride: `取消，回到${asIs(title)}` }}
        cancel={{ tap: { k: 'unsub.cancel' } }}
        confirm={{
          label: '退订',
          tap: { k: 'unsub.confirm', onPress: onUnsubscribe && unsubscribe },
        }}
      />
    </OverTabs>
  )
}
