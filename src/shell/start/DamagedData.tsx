import { StartMessage } from './StartMessage'

/** What opens the data installs itself here: pages may find out much later that it is damaged. */
export const damagedData = { startAnew() {} }

export const START_ANEW = '另存一份，重新开始'

export function DamagedData({ tryAgain }: { tryAgain: () => void }) {
  return (
    <StartMessage
      title="学习数据打不开了"
      advice="保存的数据已经损坏。可以把它另存一份，然后从空白开始。"
      actions={[
        { label: '重新打开', onPress: tryAgain },
        { label: START_ANEW, onPress: () => damagedData.startAnew() },
      ]}
    />
  )
}
