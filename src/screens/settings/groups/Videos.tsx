import { SettingsGroup } from '@/ui/kit/settings-rows'
import { VIDEO_ZH_LABEL } from '../model/setting-labels'
import { FlipRow, SwitchRow } from '../rows'

export const VIDEO_ZH_TIP = '字幕里带中文就直接用，没有才机翻。'

export const Videos = () => (
  <SettingsGroup label="视频">
    <FlipRow
      icon="translate"
      label="字幕里的中文"
      tip={VIDEO_ZH_TIP}
      setting="subtitleZh"
      labels={VIDEO_ZH_LABEL}
      helpKey="videoZh.help"
    />
    <SwitchRow last icon="video" label="隐藏会员限定的视频" setting="hideMembersOnly" />
  </SettingsGroup>
)
