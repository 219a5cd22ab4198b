import { useLayoutEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useScene } from '@/core/state/frozen'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { layout } from '@/design/tokens'
import { type ImportOutcome, type ImportReport, moveToSubscribed } from '@/feeds/opml/import-report'
import { retryImported, useImportRun } from '@/feeds/opml/import-run'
import { type ImportView, importView, liveImportView } from '@/feeds/opml/import-view'
import { keptOverReload, useKeepOverReload } from '@/nav/over-reload'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { useDemo } from '@/scenes/demo'
import { Button } from '@/ui/kit/buttons'
import { ModalTop } from '@/ui/kit/modal-top'
import { Panel } from '@/ui/kit/panel'
import { Screen } from '@/ui/kit/screen'
import { Shrink } from '@/ui/kit/shrink'
import { CodeGate } from '@/ui/pages/code-gate'
import { ImportGroup } from './ImportGroup'

/** After a move from the phone's own podcast app, or after an import from others. */
type ImportCode = 'H51' | 'H51b'

/** What came of bringing subscriptions over from another app. */
export function ImportScreen() {
  const requested = useRequestedCode('import')
  const { from } = usePageParams<{ from?: string }>()
  const code = from === 'others' ? 'H51b' : 'H51'
  return (
    <CodeGate code={code} requested={requested}>
      {useScene() ? <DemoImport code={code} /> : <LiveImport code={code} />}
    </CodeGate>
  )
}

function LiveImport({ code }: { code: ImportCode }) {
  const run = useImportRun()
  useLayoutEffect(() => {
    const report = keptOverReload<ImportReport>('import')
    if (report) useImportRun.setState(last => (last.progress ? last : { report }))
  }, [])
  // One that still runs goes on by itself.
  useKeepOverReload('import', run.progress ? null : run.report)
  return <ImportPage code={code} {...liveImportView(run)} onRetry={retryImported} />
}

function DemoImport({ code }: { code: ImportCode }) {
  const [report, setReport] = useState(useDemo(({ importReport }) => importReport))
  return (
    <ImportPage
      code={code}
      heading="导入结果"
      view={importView(report, code === 'H51' ? 'apple' : 'others')}
      onRetry={(outcome, index) => setReport(moveToSubscribed(report, outcome, index))}
    />
  )
}

type PageProps = {
  code: ImportCode
  heading: string
  view: ImportView
  /** Subscribes to a show that was left out. */
  onRetry: (outcome: ImportOutcome, index: number) => Promise<void> | void
}

function ImportPage({ code, heading, view: { title, from, groups }, onRetry }: PageProps) {
  const [isExpanded, setIsExpanded] = useState(false)
  return (
    <Screen code={code} bottomInset={layout.homeBottom}>
      <ModalTop title={heading} left={<View style={styles.left} />} right={<Done />} />
      <View style={styles.head}>
        <TaText style={{ family: 'cn', size: 24, weight: 800, lineHeight: 1.25, color: 'text' }}>
          {title}
        </TaText>
        <View style={styles.from}>
          <Icon name={from.icon} size={14} color="text2" />
          <Shrink>
            <TaText style={{ ...typo.caption13, color: 'text2' }}>{from.label}</TaText>
          </Shrink>
        </View>
      </View>
      {groups.length > 0 && (
        <Panel accessibilityLabel="导入结果">
          {groups.map((group, index) => (
            <ImportGroup
              key={group.outcome}
              group={group}
              isFirst={index === 0}
              isExpanded={isExpanded}
              onExpand={() => setIsExpanded(!isExpanded)}
              onRetry={row => onRetry(group.outcome, row)}
            />
          ))}
        </Panel>
      )}
    </Screen>
  )
}

const Done = () => (
  <Button variant="primary" height={32} fontSize={14} label="完成" tap={{ k: 'done' }} />
)

const styles = StyleSheet.create({
  left: { width: layout.hit },
  head: { gap: 6, marginTop: 8, marginHorizontal: 20, marginBottom: 16 },
  from: { flexDirection: 'row', alignItems: 'center', gap: 6 },
})
