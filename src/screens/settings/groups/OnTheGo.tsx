import { SettingsGroup } from '@/ui/kit/settings-rows'
import { SwitchRow } from '../rows'

export const OnTheGo = () => (
  <SettingsGroup label="路上收藏">
    <SwitchRow last icon="volume" label="收藏提示音" setting="collectSound" k="collectSound" />
  </SettingsGroup>
)
