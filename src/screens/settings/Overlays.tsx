import { useIsFocused } from 'expo-router'
import type { ComponentType } from 'react'
import { FlowsPage } from './flows/FlowsPage'
import { LangSheet } from './language/LangSheet'
import { RepeatPopup, ShadowKeepPopup, SpeedPopup } from './SettingPopup'
import { type SettingsOverlay, useSettingsUi } from './settings-ui'
import { TranscribeSheet } from './TranscribeSheet'
import { TranslateSheet } from './TranslateSheet'

const OVERLAYS: Record<SettingsOverlay, ComponentType<{ onClose: () => void }>> = {
  studyLang: props => <LangSheet kind="study" {...props} />,
  nativeLang: props => <LangSheet kind="native" {...props} />,
  uiLang: props => <LangSheet kind="ui" {...props} />,
  translate: TranslateSheet,
  repeat: RepeatPopup,
  speed: SpeedPopup,
  flows: FlowsPage,
  shadowKeep: ShadowKeepPopup,
  transcribe: TranscribeSheet,
}

/** The popup, sheet or page that is open over the settings. */
export function Overlays() {
  const isFocused = useIsFocused()
  const { overlay, close } = useSettingsUi()
  if (overlay === null || (!isFocused && overlay !== 'repeat')) return null
  const Overlay = OVERLAYS[overlay]
  return <Overlay onClose={close} />
}
