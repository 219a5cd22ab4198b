import { useState } from 'react'
import { useScene } from '@/core/state/frozen'
import { asIs } from '@/core/ui-lang/ui-lang'
import { setPref, unsubscribeSource } from '@/feeds/source/actions'
import { sourceMore } from '@/feeds/source/menus'
import type { SourceView } from '@/feeds/source/types'
import type { SourcePrefView } from '@/feeds/source-prefs'
import type { ScreenCode } from '@/nav/codes'
import { returnTo } from '@/nav/navigate-ops'
import { SwitchTaker } from '@/nav/page-code'
import type { ControlTapProps } from '@/nav/tap'
import { ConfirmSheet } from '@/ui/kit/overlays/bottom-sheet'
import { type MoreItem, MoreMenu } from '@/ui/kit/overlays/more-menu'
import { CodeGate } from '@/ui/pages/code-gate'
import { OverTabs } from '@/ui/skin/frost-kit'
import { asksToUnsubscribe, screenOf } from './codes'
import { SourceContent } from './SourceContent'
import { useSourceUi } from './source-ui'

/** Only developers see the designed page. */
const { DemoSourcePage }: Partial<typeof import('./demo/DemoSourcePage')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoSourcePage') : {}

type Props = {
  view: SourceView
  /** What the page was opened for. */
  requested: ScreenCode | null
  /** Begins with the question before unsubscribing. */
  asksAtStart: boolean
  onSubscribe?: () => void
}

/** The page of a show, a site, a channel or a folder. */
export function SourcePage({ view, requested, asksAtStart, onSubscribe }: Props) {
  const [isAsked, setIsAsked] = useState(asksAtStart)
  const [isMenuOpen, setIsMenuOpen] = useState(false)
  const isScene = useScene()
  const isAsking = isAsked && view.subscribed === true
  const code = screenOf(view.kind, isAsking)
  const switches = isScene ? [] : switchItems(view)
  const items = view.demo ? switches : sourceMore(view, () => setIsAsked(true), switches)
  const Content = (isScene && DemoSourcePage) || SourceContent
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
        moreTap={moreTap(items, view, () => setIsMenuOpen(true))}
      />
      {isMenuOpen && <MoreMenu items={items} onClose={() => setIsMenuOpen(false)} />}
      {isAsking && <Question view={view} onClose={() => setIsAsked(false)} />}
    </CodeGate>
  )
}

function moreTap(
  items: readonly MoreItem[],
  { demo }: SourceView,
  onPress: () => void,
): ControlTapProps | undefined {
  if (items.length > 0) return { k: 'more', drawn: true, onPress }
  return demo ? { k: 'more' } : undefined
}

/** The source's own settings, which the designed screens show on the page. */
function switchItems({ key, demo, prepare, notify, keep1 }: SourceView): MoreItem[] {
  function change(name: keyof SourcePrefView, isOn: boolean): void {
    if (!demo) setPref(key, name, !isOn)
    else if (name !== 'keep1') useSourceUi.getState().toggle(key, name, isOn)
  }
  const switches = [
    { name: 'prepare', label: prepare?.label, isOn: prepare?.on },
    { name: 'notify', label: '新内容提醒', isOn: notify },
    { name: 'keep1', label: '只留最新一集', isOn: keep1 },
  ] as const
  return switches
    .flatMap(({ name, label, isOn }) =>
      label === undefined || isOn === undefined
        ? []
        : [{ label, checked: isOn, run: () => change(name, isOn) }],
    )
    .map((item, index) => ({ ...item, groupStart: index === 0 }))
}

type QuestionProps = { view: SourceView; onClose: () => void }

/** The controls close it by themselves; they lead back to the page's own code. */
function Question({ view: { key, demo, title, unsub }, onClose }: QuestionProps) {
  function unsubscribe(): void {
    // A page that is left is not drawn anew until it is seen again.
    onClose()
    // The tab that led here would still show it.
    returnTo('H49')
    unsubscribeSource(key)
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
          tap: { k: 'unsub.confirm', onPress: demo ? undefined : unsubscribe },
        }}
      />
    </OverTabs>
  )
}
