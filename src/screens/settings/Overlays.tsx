import { useIsFocused } from 'expo-router'
import { FlowsPage } from './flows/FlowsPage'
import { LangSheet } from './language/LangSheet'
import { RepeatPopup, ShadowKeepPopup, SpeedPopup } from './SettingPopup'
import { useSettingsUi } from './settings-ui'
import { TranscribeSheet } from './TranscribeSheet'
import { TranslateSheet } from './TranslateSheet'

/** The popup, sheet or page that is open over the settings. */
export function Overlays() {
  const isFocused = useIsFocused()
  const ui = useSettingsUi()
  const closePopup = () => ui.setPopup(null)
  if (ui.pickerOpen) return <RepeatPopup onClose={() => ui.setPicker(false)} />
  if (!isFocused) return null
  return (
    <>
      {ui.transcribeSheet && <TranscribeSheet onClose={() => ui.setTranscribeSheet(false)} />}
      {ui.translateSheet && <TranslateSheet onClose={() => ui.setTranslateSheet(false)} />}
      {ui.langSheet && <LangSheet kind={ui.langSheet} onClose={() => ui.setLangSheet(null)} />}
      {ui.flowsPage && <FlowsPage onClose={() => ui.setFlowsPage(false)} />}
      {ui.popup === 'speed' && <SpeedPopup onClose={closePopup} />}
      {ui.popup === 'shadowKeep' && <ShadowKeepPopup onClose={closePopup} />}
    </>
  )
}
