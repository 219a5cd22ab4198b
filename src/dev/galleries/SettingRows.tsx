import { useState } from 'react'
import { PageSheet } from '@/ui/kit/overlays/page-sheet'
import { AccountRow, SettingRow, SettingsGroup, SettingsSkin } from '@/ui/kit/settings-rows'
import { IconButton } from '@/ui/kit/top-bar'
import { FullBleed } from './parts'

const LONG = Array.from({ length: 20 }, (_, index) => `第 ${index + 1} 行`)

export function SettingRows({ isSkin }: { isSkin: boolean }) {
  const [isOn, setIsOn] = useState(true)
  const [size, setSize] = useState(0.62)
  const [isOpen, setIsOpen] = useState(false)
  const toggle = {
    on: isOn,
    tap: { labelOverride: '新内容提醒', onPress: () => setIsOn(!isOn) },
  }
  const help = { tip: '定期从服务器更新，只下载不上传。', tap: { labelOverride: '说明' } }
  return (
    <SettingsSkin value={isSkin}>
      <FullBleed>
        <SettingsGroup first>
          <AccountRow
            title="mei.lin.with.a.long.address@mail.example"
            letter="M"
            sub="已同步"
            synced
            tap={{}}
            divider
          />
          <AccountRow
            title="mei@mail.example"
            letter="M"
            sub="等网络"
            synced={false}
            tap={{}}
            divider
          />
          <AccountRow
            title="登录后，收藏换手机也在"
            tap={{ onPress: () => setIsOn(!isOn) }}
            tapOn="title"
          />
        </SettingsGroup>
        <SettingsGroup label="读">
          <SettingRow icon="update" label="口语规则" help={help} value="10-22 版" chevron divider />
          <SettingRow
            icon="textSize"
            label="日文字号"
            value="比系统大 1 档"
            slider={{ k: 'jpSize', value: size, onChange: setSize, ends: ['あ', 'あ'] }}
            divider
          />
          <SettingRow
            icon="hanzi"
            label="汉字亮度"
            value="0.62"
            mono
            dim={0.45}
            slider={{ k: 'kanji', value: size, onChange: setSize }}
            divider
          />
          <SettingRow
            icon="keyboard"
            label="名字长到一行放不下的设置"
            value="值也很长，长到要占去一大半"
            rowTap={{ onPress: () => setIsOpen(true) }}
            chevron
            divider
          />
          <SettingRow icon="notify" label="新内容提醒" toggle={toggle} divider />
          <SettingRow
            icon="notify"
            label="节目页上的一行"
            help={help}
            toggle={toggle}
            variant="source"
          />
        </SettingsGroup>
      </FullBleed>
      {isOpen && (
        <PageSheet
          title="键盘"
          onClose={() => setIsOpen(false)}
          actions={<IconButton icon="more" tap={{ labelOverride: '更多' }} />}
        >
          <SettingsGroup first>
            {LONG.map(label => (
              <SettingRow key={label} icon="keyboard" label={label} toggle={toggle} />
            ))}
          </SettingsGroup>
        </PageSheet>
      )}
    </SettingsSkin>
  )
}
