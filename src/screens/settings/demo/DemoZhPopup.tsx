import { useSettings } from '@/core/settings/settings'
import { usePlayerUi } from '@/player/player-ui'
import { ZH_MODE_LABEL } from '../model/setting-labels'
import { ChoicePopup, type PopupProps } from '../SettingPopup'

const ZH_TITLE = '中文行和「其实」'
type ZhMode = keyof typeof ZH_MODE_LABEL

/** When the Chinese line of the player shows. */
export function DemoZhPopup({ bottom, onClose }: PopupProps) {
  const { zhMode } = useSettings(({ s }) => s)
  const modes = Object.keys(ZH_MODE_LABEL) as ZhMode[]
  function choose(mode: ZhMode): void {
    useSettings.getState().set({ zhMode: mode })
    if (mode !== 'masked') usePlayerUi.getState().set({ masked: false, revealZh: false })
    onClose()
  }
  return (
    <ChoicePopup
      bottom={bottom}
      onClose={onClose}
      title={ZH_TITLE}
      question={`${ZH_TITLE}什么时候出`}
      value={modes.indexOf(zhMode)}
      options={modes.map(mode => ({
        label: ZH_MODE_LABEL[mode],
        tap: { onPress: () => choose(mode) },
      }))}
    />
  )
}
