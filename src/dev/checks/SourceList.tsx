import { listSources } from '@/core/db/accessors/sources'
import { useSources } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import type { DbSource } from '@/core/db/schema'
import { unsubscribeSource } from '@/feeds/source/actions'
import { alert } from '@/platform/alert'
import { Action, Line } from '../plain'

const linesOf = ({ title, key, lastError }: DbSource) =>
  [title, key, ...(lastError === null ? [] : [`上次刷新失败：${lastError}`])].join('\n')

/** Lists all stored sources, including those that the user only previewed. */
export function SourceList({ note }: { note(line: string): void }) {
  const sources = useSources()
  const clear = () => {
    for (const { key } of listSources(db)) unsubscribeSource(key)
    note('已清空订阅')
  }
  const askToClear = () =>
    alert.show({
      title: '清空订阅？',
      message: `${sources.length} 个订阅和它们的单集都删掉（有进度、有收藏的单集留着），不能撤销。`,
      buttons: [
        { text: '取消', style: 'cancel' },
        { text: '清空', style: 'destructive', onPress: clear },
      ],
    })
  return (
    <>
      <Line size={20} text={`订阅（${sources.length}）`} />
      <Action label="清空订阅" isDisabled={sources.length === 0} onPress={askToClear} />
      {sources.map(source => (
        <Line
          key={source.key}
          size={13}
          tone={source.lastError === null ? 'text2' : 'red'}
          text={linesOf(source)}
        />
      ))}
    </>
  )
}
