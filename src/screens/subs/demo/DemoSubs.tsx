import { StyleSheet, View } from 'react-native'
import { useAccount } from '@/core/gate/account-state'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { layout } from '@/design/tokens'
import { go } from '@/nav/navigate-ops'
import { useRequestedCode } from '@/nav/page-code'
import type { ControlTapProps } from '@/nav/tap'
import { Panel } from '@/ui/kit/panel'
import { BottomFade, Screen } from '@/ui/kit/screen'
import { IconButton, LargeTitle, TopBar } from '@/ui/kit/top-bar'
import { CodeGate } from '@/ui/pages/code-gate'
import { SourceRow } from '@/ui/pages/source-rows'
import { SignedOutNotice } from '../SignedOutNotice'
import { subsCode } from '../subs-code'
import { type DemoSubsRow, useDemoSubs } from './demo-subs'

/** The subscriptions as designed. */
export function DemoSubs() {
  const requested = useRequestedCode('subs')
  const code = useAccount(subsCode)
  const isStopped = code === 'H57'
  const { summary, rows } = useDemoSubs(isStopped)
  const taps = tapsOf(rows)
  return (
    <CodeGate code={code} requested={requested}>
      <Screen
        code={code}
        bottomInset={layout.barRoom}
        chrome={<BottomFade height={layout.barRoom} />}
      >
        <TopBar right={<IconButton icon="plus" tap={{ k: 'add' }} />} />
        <LargeTitle text="订阅" />
        <View style={styles.summary}>
          <TaText style={{ ...typo.caption, color: 'text3' }} runs={summary} />
        </View>
        {isStopped && <SignedOutNotice />}
        <Panel accessibilityLabel="订阅的源">
          {rows.map(({ key, isLocal, target, ...row }, index) => (
            <SourceRow key={key} {...row} tap={taps[index]!} divider={index < rows.length - 1} />
          ))}
        </Panel>
      </Screen>
    </CodeGate>
  )
}

/** The design has this many rows; only they have control numbers. */
const DESIGNED_ROWS = 6

function tapsOf(rows: readonly DemoSubsRow[]): ControlTapProps[] {
  let index = 0
  return rows.map(({ key, isLocal, target }): ControlTapProps => {
    const params = { id: key }
    if (isLocal) return { k: 'local', params }
    const k = `row.${index++}` as const
    return index <= DESIGNED_ROWS ? { k, params } : { onPress: () => go(target, params) }
  })
}

const styles = StyleSheet.create({
  summary: { marginTop: 4, marginHorizontal: 20, marginBottom: 12 },
})
