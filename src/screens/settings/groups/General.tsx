import { isJapanese } from '@/core/lang/packs'
import { useSettings } from '@/core/settings/settings'
import { useDesigned } from '@/scenes/demo'
import { VOICE_LABEL, VOICE_TIP } from '@/translate/speech/cloud-voice'
import { SettingRow, SettingsGroup } from '@/ui/kit/settings-rows'
import { langValueText } from '../language/lang-options'
import { HANZI_LABEL, HOME_TAB_LABEL, RULES_EDITION } from '../model/setting-labels'
import { FlipRow, ValueRow } from '../rows'
import { useSettingsUi } from '../settings-ui'

export function General() {
  const { studyLang, nativeLang, uiLang, hanzi } = useSettings(({ s }) => s)
  const designed = useDesigned(({ about }) => about)
  const { setLangSheet } = useSettingsUi.getState()
  return (
    <SettingsGroup label="通用">
      {designed ? (
        <ValueRow icon="hanzi" label="中文用字" value={HANZI_LABEL[hanzi]} />
      ) : (
        <>
          <ValueRow
            icon="translate"
            label="目标语言"
            value={langValueText('study', studyLang)}
            tap={{ onPress: () => setLangSheet('study') }}
          />
          <ValueRow
            icon="hanzi"
            label="母语"
            value={langValueText('native', nativeLang)}
            tap={{ onPress: () => setLangSheet('native') }}
          />
          <ValueRow
            icon="textSize"
            label="界面语言"
            value={langValueText('ui', uiLang)}
            tap={{ onPress: () => setLangSheet('ui') }}
          />
          <FlipRow
            last={!isJapanese(studyLang)}
            icon="tabToday"
            label="首页默认显示"
            setting="homeTab"
            labels={HOME_TAB_LABEL}
          />
        </>
      )}
      {designed ? (
        <ValueRow
          last
          icon="update"
          label="口语规则"
          value={designed.rulesVersion}
          tip={designed.rulesTip}
          helpKey="rules.help"
        />
      ) : (
        isJapanese(studyLang) && (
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
        )
      )}
    </SettingsGroup>
  )
}
