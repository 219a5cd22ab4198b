import { useSettings } from '@/core/settings/settings'
import { useExtraTap } from '../groups/use-extra-tap'
import { ValueRow } from '../rows'

const HEADPHONE_LABEL = { collect: '收藏', next: '下一句' }

/** Keys that no device has yet on which the app runs. */
export function DemoKeys() {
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
