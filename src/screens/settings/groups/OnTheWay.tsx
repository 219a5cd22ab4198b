import { useScene } from '@/core/state/frozen'
import { SettingsGroup } from '@/ui/kit/settings-rows'
import { SwitchRow } from '../rows'

/** Only developers see the designed keys. */
const { DemoKeys }: Partial<typeof import('../demo/DemoKeys')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('../demo/DemoKeys') : {}

export function OnTheWay() {
  return (
    <SettingsGroup label="路上收藏">
      {useScene() && DemoKeys && <DemoKeys />}
      <SwitchRow last icon="volume" label="收藏提示音" setting="collectSound" k="collectSound" />
    </SettingsGroup>
  )
}
