import { useSettings } from '@/core/settings/settings'
import { useScene } from '@/core/state/frozen'
import { SettingsGroup } from '@/ui/kit/settings-rows'
import { VIDEO_ZH_LABEL } from '../model/setting-labels'
import { FlipRow, SwitchRow, ValueRow } from '../rows'

const VIDEO_ZH_TIP = '字幕里带中文就直接用，没有才机翻。'

export function Videos() {
  const isScene = useScene()
  const subtitleZh = useSettings(({ s }) => s.subtitleZh)
  const row = {
    icon: 'translate',
    label: '字幕里的中文',
    tip: VIDEO_ZH_TIP,
    helpKey: 'videoZh.help',
  } as const
  if (isScene)
    return (
      <SettingsGroup label="视频">
        <ValueRow {...row} last value={VIDEO_ZH_LABEL[subtitleZh]} />
      </SettingsGroup>
    )
  return (
    <SettingsGroup label="视频">
      <FlipRow {...row} setting="subtitleZh" labels={VIDEO_ZH_LABEL} />
      <SwitchRow last icon="video" label="隐藏会员限定的视频" setting="hideMembersOnly" />
    </SettingsGroup>
  )
}
