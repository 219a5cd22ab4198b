import { useSettings } from '@/core/settings/settings'
import { useScene } from '@/core/state/frozen'
import { SettingsGroup } from '@/ui/kit/settings-rows'
import { HEADPHONE_LABEL } from '../model/setting-labels'
import { SwitchRow, ValueRow } from '../rows'
import { useExtraTap } from './use-extra-tap'

export function OnTheWay() {
  return (
    <SettingsGroup label="路上收藏">
      {useScene() && <DesignedKeys />}
      <SwitchRow last icon="volume" label="收藏提示音" setting="collectSound" k="collectSound" />
    </SettingsGroup>
  )
}

/** Keys that no device has yet on which the app runs. */
function DesignedKeys() {
  const headphoneDouble = useSettings(({ s }) => s.headphoneDouble)
  return (
    <>
      <ValueRow
        icon="headphones"
        label="耳机按两下"
        value={HEADPHONE_LABEL[headphoneDouble]}
        tap={useExtraTap(2)}
      />
      <ValueRow icon="actionButton" label="操作按钮和锁屏控件" tap={useExtraTap(3)} />
    </>
  )
}
