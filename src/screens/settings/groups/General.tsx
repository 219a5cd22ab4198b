import { isJapanese } from '@/core/lang/packs'
import { useSettings } from '@/core/settings/settings'
import { VOICE_LABEL, VOICE_TIP } from '@/translate/speech/cloud-voice'
import { SettingRow, SettingsGroup } from '@/ui/kit/settings-rows'
import { langValueText } from '../language/lang-options'
import { HOME_TAB_LABEL, RULES_EDITION } from '../model/setting-labels'
import { FlipRow, ValueRow } from '../rows'
import { useSettingsUi } from '../settings-ui'

export function General() {
  const { studyLang, nativeLang, uiLang } = useSettings(({ s }) => s)
  const { open } = useSettingsUi.getState()
  return (
    <SettingsGroup label="通用">
      <ValueRow
        icon="translate"
        label="目标语言"
        value={langValueText('study', studyLang)}
        tap={{ onPress: () => open('studyLang') }}
      />
      <ValueRow
        icon="hanzi"
        label="母语"
        value={langValueText('native', nativeLang)}
        tap={{ onPress: () => open('nativeLang') }}
      />
      <ValueRow
        icon="textSize"
        label="界面语言"
        value={langValueText('ui', uiLang)}
        tap={{ onPress: () => open('uiLang') }}
      />
      <FlipRow
        last={!isJapanese(studyLang)}
        icon="tabToday"
        label="首页默认显示"
        setting="homeTab"
        labels={HOME_TAB_LABEL}
      />
      {isJapanese(studyLang) && (
        <>
          <FlipRow
            icon="volume"
            label="朗读声音"
            tip={VOICE_TIP}
            setting="voice"
            labels={VOICE_LABEL}
          />
          <SettingRow icon="update" label="口语规则" value={RULES_EDITION} />
        </>
      )}
    </SettingsGroup>
  )
}
