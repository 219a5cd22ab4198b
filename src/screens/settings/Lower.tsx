import { useState } from 'react'
import { useLiveWords } from '@/core/labels'
import { HOME_URL, SUPPORT_MAIL } from '@/core/net/home'
import { useSettings } from '@/core/settings/settings'
import { useScene } from '@/core/state/frozen'
import { usePageName } from '@/core/ui-lang/ui-lang'
import { Icon, type IconName } from '@/design/icons/Icon'
import { usePageCode } from '@/nav/page-code'
import { opener } from '@/platform/opener'
import { useLocalModels } from '@/transcribe/local-models'
import { SettingRow, SettingsGroup } from '@/ui/kit/settings-rows'
import { useStorageTotal, useVersionText } from './model/device-figures'
import { localModelValue, sizeText, TRANSCRIBE_LABEL, VIDEO_ZH_LABEL } from './model/setting-labels'
import { NoticesSheet } from './NoticesSheet'
import { FlipRow, SwitchRow, ValueRow } from './rows'
import { useSettingsUi } from './settings-ui'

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

export function About() {
  const [showsNotices, setShowsNotices] = useState(false)
  const { code } = usePageCode()
  const isLower = code === 'H41'
  const leadTo = (n: number, url: string) => ({
    ...(isLower && { ot: n }),
    onPress: () => void opener.open(url),
  })
  return (
    <SettingsGroup label="关于">
      {SUPPORT_MAIL !== '' && (
        <OutwardRow icon="mail" label="反馈" tap={leadTo(0, `mailto:${SUPPORT_MAIL}`)} />
      )}
      {HOME_URL !== '' && (
        <OutwardRow icon="privacy" label="隐私" tap={leadTo(1, `${HOME_URL}/privacy`)} />
      )}
      <ValueRow icon="file" label="第三方声明" tap={{ onPress: () => setShowsNotices(true) }} />
      <SettingRow icon="info" label="版本" mono value={useVersionText()} />
      {showsNotices && <NoticesSheet onClose={() => setShowsNotices(false)} />}
    </SettingsGroup>
  )
}

type OutwardRowProps = {
  icon: IconName
  label: string
  tap: { ot?: number; onPress?: () => void }
}

/** Leads out of the app. */
const OutwardRow = ({ icon, label, tap }: OutwardRowProps) => (
  <SettingRow
    divider
    icon={icon}
    label={label}
    rowTap={tap}
    trailing={<Icon name="external" size={14} color="text3" />}
  />
)
