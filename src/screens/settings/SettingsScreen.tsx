import { useIsFocused } from 'expo-router'
import { useEffect, useRef, useState } from 'react'
import {
  type LayoutChangeEvent,
  type ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native'
import { useAccount } from '@/core/gate/account-state'
import { useFrozen, useScene } from '@/core/state/frozen'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { useBarHidden } from '@/nav/bar-hidden'
import type { ScreenCode } from '@/nav/codes'
import { SwitchTaker, useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { useWideGround } from '@/ui/kit/column'
import { usePageTop } from '@/ui/kit/low-window'
import { useReach } from '@/ui/kit/overlays/spoken-layers'
import { BottomFade, Screen } from '@/ui/kit/screen'
import { SettingsGroup, SettingsSkin } from '@/ui/kit/settings-rows'
import { IconButton, LargeTitle, TopBar } from '@/ui/kit/top-bar'
import { CodeGate } from '@/ui/pages/code-gate'
import { RoundButton, SkinTitle } from '@/ui/skin/frost-kit'
import { PageBackdrop, useSkin } from '@/ui/skin/surfaces'
import { AccountCard } from './AccountCard'
import { FlowsPage } from './flows/FlowsPage'
import { About } from './groups/About'
import { General } from './groups/General'
import { OnTheWay } from './groups/OnTheWay'
import { Playing } from './groups/Playing'
import { Preparing } from './groups/Preparing'
import { Reading } from './groups/Reading'
import { Videos } from './groups/Videos'
import { LangSheet } from './language/LangSheet'
import { RepeatPopup, ShadowKeepPopup, SpeedPopup } from './SettingPopup'
import { useSettingsUi } from './settings-ui'
import { TranscribeSheet } from './TranscribeSheet'
import { TranslateSheet } from './TranslateSheet'

/** Only developers see the designed choice. */
const { DemoZhPopup }: Partial<typeof import('./demo/DemoZhPopup')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoZhPopup') : {}

/** From there on the small header shows. */
const COMPACT_Y = 36
/** Until they are measured. */
const UPPER_HEIGHT = 1347.33
const LOWER_Y = 1481.33

const OWN_CODES: readonly ScreenCode[] = ['H11', 'H11a', 'H41']

function useCode(): ScreenCode {
  const isSignedIn = useAccount(({ status }) => status === 'signedIn')
  const { pickerOpen, lower } = useSettingsUi()
  if (pickerOpen) return 'H36'
  if (lower) return 'H41'
  return isSignedIn ? 'H11' : 'H11a'
}

/** Each user finds it at its top. */
export const SettingsScreen = () => <SettingsPage key={useAccount(({ userId }) => userId)} />

function SettingsPage() {
  const code = useCode()
  const requested = useRequestedCode('settings')
  const isScene = useScene()
  const isFrozen = useFrozen()
  const isFocused = useIsFocused()
  const page = usePage(requested === 'H41')
  const ui = useSettingsUi()
  const isCovered =
    ui.transcribeSheet || ui.translateSheet || ui.popup !== null || ui.langSheet !== null
  useHiddenBar(isCovered && isFocused)

  function show(next: ScreenCode): void {
    useSettingsUi.setState({
      pickerOpen: false,
      transcribeSheet: false,
      translateSheet: false,
      popup: null,
      langSheet: null,
      flowsPage: false,
    })
    page.jump(next === 'H41')
  }

  return (
    <CodeGate code={code} requested={requested} hosts={['H36']}>
      <SwitchTaker
        route="settings"
        code={code}
        onSwitch={show}
        accept={next => OWN_CODES.includes(next)}
      />
      <SettingsSkin value={!isScene}>
        <Screen
          code={code}
          bottomInset={layout.barRoom}
          backdrop={!isScene && <PageBackdrop />}
          scrollHandle={page.scroll}
          onScrollY={isFrozen ? undefined : page.onScroll}
          contentOffsetY={ui.lower ? page.lowerStart : 0}
          chrome={
            <>
              {isScene && <BottomFade height={code === 'H41' ? layout.barRoom : 120} />}
              {ui.compact && <CompactHeader />}
            </>
          }
        >
          <TopBar left={ui.compact ? <View style={styles.blank} /> : <BackButton />} />
          {isScene ? <LargeTitle text="设置" /> : <SkinTitle text="设置" />}
          {isScene && code === 'H41' ? (
            <View style={{ height: page.upperHeight }} />
          ) : (
            <View onLayout={page.onUpperLayout} style={styles.upper}>
              <SettingsGroup>
                <AccountCard />
              </SettingsGroup>
              <General />
              <Reading />
              <Playing />
              <OnTheWay />
            </View>
          )}
          <View onLayout={page.onLowerLayout} style={{ minHeight: page.lowerMinHeight }}>
            <Preparing />
            <Videos />
            <About />
          </View>
        </Screen>
        <Layers isFocused={isFocused} />
      </SettingsSkin>
    </CodeGate>
  )
}

/** Where the two parts of the page lie, and which of them is on show. */
function usePage(isLowerAsked: boolean) {
  const { scroll: end } = usePageParams<{ scroll?: string }>()
  const isFrozen = useFrozen()
  const scroll = useRef<ScrollView>(null)
  const [lowerY, setLowerY] = useState(LOWER_Y)
  const [upperHeight, setUpperHeight] = useState(UPPER_HEIGHT)
  const header = usePageTop() + layout.topBar + 1
  const lowerFrom = lowerY - header
  const lowerStart = lowerFrom + 8
  // So that the page can be scrolled that far.
  const lowerMinHeight = useWindowDimensions().height + lowerStart - lowerY - layout.barRoom
  const [startsLower] = useState(end === 'end' || isLowerAsked)
  const { setScroll } = useSettingsUi.getState()

  function jump(toLower: boolean, animated = !isFrozen): void {
    setScroll({ compact: toLower, lower: toLower })
    scroll.current?.scrollTo({ y: toLower ? lowerStart : 0, animated })
  }

  // A glide would be cut short by the change of what lies above.
  // biome-ignore lint/correctness/useExhaustiveDependencies: again once the place is measured
  useEffect(() => {
    if (startsLower) jump(true, false)
    else if (!isFrozen) setScroll({ compact: false, lower: false })
  }, [startsLower && lowerStart])

  return {
    scroll,
    upperHeight,
    lowerStart,
    lowerMinHeight,
    jump,
    onScroll: (y: number) => setScroll({ compact: y >= COMPACT_Y, lower: y >= lowerFrom }),
    onUpperLayout: ({ nativeEvent }: LayoutChangeEvent) =>
      setUpperHeight(nativeEvent.layout.height),
    onLowerLayout({ nativeEvent }: LayoutChangeEvent) {
      const { y } = nativeEvent.layout
      setLowerY(last => (Math.abs(y - last) > 0.5 ? y : last))
    },
  }
}

function useHiddenBar(isHidden: boolean): void {
  useEffect(() => {
    useBarHidden.getState().set(isHidden)
    return () => useBarHidden.getState().set(false)
  }, [isHidden])
}

const BackButton = () =>
  useScene() ? (
    <IconButton icon="back" tap={{ k: 'back' }} />
  ) : (
    <RoundButton icon="back" tap={{ k: 'back', label: '返回' }} />
  )

/** Stays at the top while the page is scrolled. */
function CompactHeader() {
  const { c } = useTheme()
  const skin = useSkin()
  const isScene = useScene()
  const ground = { paddingTop: usePageTop(), backgroundColor: isScene ? c.bg : skin.pageTop }
  return (
    <View {...useReach()} style={[styles.header, useWideGround(), ground]}>
      <TopBar
        divider={isScene}
        left={<BackButton />}
        title={{ text: '设置', variant: 'compact' }}
      />
    </View>
  )
}

const POPUP_BOTTOM = 32

/** What is open over the page. */
function Layers({ isFocused }: { isFocused: boolean }) {
  const ui = useSettingsUi()
  const closePopup = () => ui.setPopup(null)
  if (ui.pickerOpen)
    return <RepeatPopup bottom={POPUP_BOTTOM} onClose={() => ui.setPicker(false)} />
  if (!isFocused) return null
  return (
    <>
      {ui.transcribeSheet && <TranscribeSheet onClose={() => ui.setTranscribeSheet(false)} />}
      {ui.translateSheet && <TranslateSheet onClose={() => ui.setTranslateSheet(false)} />}
      {ui.langSheet && <LangSheet kind={ui.langSheet} onClose={() => ui.setLangSheet(null)} />}
      {ui.flowsPage && <FlowsPage onClose={() => ui.setFlowsPage(false)} />}
      {ui.popup === 'zh' && DemoZhPopup && (
        <DemoZhPopup bottom={POPUP_BOTTOM} onClose={closePopup} />
      )}
      {ui.popup === 'speed' && <SpeedPopup bottom={POPUP_BOTTOM} onClose={closePopup} />}
      {ui.popup === 'shadowKeep' && <ShadowKeepPopup bottom={POPUP_BOTTOM} onClose={closePopup} />}
    </>
  )
}

const styles = StyleSheet.create({
  upper: { paddingTop: 14 },
  blank: { width: layout.hit, height: layout.hit },
  header: { position: 'absolute', top: 0 },
})
