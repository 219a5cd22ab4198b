import { StyleSheet } from 'react-native'
import { LINES_TIP } from '@/account/labels'
import { useSettings } from '@/core/settings/settings'
import { Panel } from '@/ui/kit/panel'
import { SettingRow } from '@/ui/kit/settings-rows'

export function DemoRows() {
  const isOn = useSettings(({ s }) => s.syncYoutubeLines)
  const flip = () => useSettings.getState().set({ syncYoutubeLines: !isOn })
  return (
    <Panel style={styles.rows}>
      <SettingRow
        icon="synced"
        label="同步 YouTube 的句子"
        help={{ tip: LINES_TIP, tap: { k: 'lines.help' } }}
        toggle={{ on: isOn, tap: { k: 'lines', onPress: flip } }}
      />
    </Panel>
  )
}

const styles = StyleSheet.create({ rows: { marginTop: 24 } })
