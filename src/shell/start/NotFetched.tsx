import { useEffect, useState } from 'react'
import { newerVersion } from '@/platform/newer-version'
import { restart } from '@/platform/restart'
import { StartMessage } from './StartMessage'

export const NEWER_VERSION = {
  title: '有新版本了',
  message: '这一页还是旧版本，缺的部分已经取不到了。重新打开就换成新版本，学习数据都还在。',
}

/** Shown when a chunk of the app failed to load, with the reason. */
export function NotFetched({ tryAgain }: { tryAgain: () => void }) {
  const [isOutdated, setIsOutdated] = useState<boolean | null>(null)
  useEffect(() => {
    newerVersion.isAvailable().then(setIsOutdated)
  }, [])
  if (isOutdated === null) return <StartMessage />
  if (isOutdated) {
    return (
      <StartMessage
        title={NEWER_VERSION.title}
        advice={NEWER_VERSION.message}
        actions={[{ label: '重新打开', onPress: () => restart() }]}
      />
    )
  }
  return (
    <StartMessage
      title="没有连上网络"
      advice="应用还没取全。检查一下网络，再重新打开。"
      actions={[{ label: '重新打开', onPress: tryAgain }]}
    />
  )
}
