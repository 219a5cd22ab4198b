import { sizeText, useLiveWords } from '@/core/labels'
import { useSettings } from '@/core/settings/settings'
import { useScene } from '@/core/state/frozen'
import { usePageName } from '@/core/ui-lang/ui-lang'
import { useLocalModels } from '@/transcribe/local-models'
import { SettingsGroup } from '@/ui/kit/settings-rows'
import { useStorageTotal } from '../model/device-figures'
import { localModelValue, TRANSCRIBE_LABEL } from '../model/setting-labels'
import { SwitchRow, ValueRow } from '../rows'
import { useSettingsUi } from '../settings-ui'

export function Preparing() {
  const words = useLiveWords()
  return (
    <SettingsGroup label="转写">
      <TranscribeRow />
      <SwitchRow
        icon="update"
        label="自动准备新内容"
        tip={words('最近两周打开过的源，有新内容就先下载、转写好。')}
        setting="autoPrepareAll"
        k="autoPrepare"
        helpKey="autoPrepare.help"
      />
      <SwitchRow icon="wifi" label={words('只用 Wi-Fi 下载')} setting="wifiOnly" k="wifiOnly" />
      <ValueRow
        last
        mono
        icon="data"
        label="存储"
        value={sizeText(useStorageTotal())}
        tap={{ k: 'storage' }}
      />
    </SettingsGroup>
  )
}

function TranscribeRow() {
  const isScene = useScene()
  const name = usePageName('转写')
  const chosen = useSettings(({ s }) => s.transcribe)
  const installed = useLocalModels(localModelValue)
  return (
    <ValueRow
      icon="mic"
      label={isScene ? '转写方式' : name}
      value={isScene ? TRANSCRIBE_LABEL[chosen] : installed}
      tap={{ onPress: () => useSettingsUi.getState().setTranscribeSheet(true) }}
    />
  )
}
