import { type ReactNode, useCallback, useEffect, useState } from 'react'
import { ensureLiveMode } from '../live-mode'
import { openStorage, type StorageFailure, setDamagedAside, storageFailureOf } from './open-storage'
import { StartMessage } from './StartMessage'

type StorageState =
  | { state: 'opening' }
  | { state: 'openElsewhere' }
  | { state: 'failed'; code: StorageFailure; reason: string }
  | { state: 'ready' }

/** Without advice, the reason stands in its place. */
const FAIL_TEXT: Record<StorageFailure, { title: string; advice?: string }> = {
  notSecure: {
    title: '这个地址存不了学习数据',
    advice: '浏览器只在 https 或 localhost 的网页上保存数据。请换成这样的地址打开。',
  },
  noStorage: {
    title: '浏览器不让保存数据',
    advice: '可能是无痕窗口，或者关掉了网站数据。请换普通窗口，或在浏览器设置里允许保存网站数据。',
  },
  diskFull: {
    title: '存储空间满了',
    advice: '学习数据都还在。请清出一些空间，再重新打开。',
  },
  damaged: {
    title: '学习数据打不开了',
    advice: '保存的数据已经损坏。可以把它另存一份，然后从空白开始。',
  },
  notUpgraded: { title: '数据库升级失败' },
  unknown: { title: '学习数据没打开，请重新打开试试' },
}

/** Draws the app once the user's data is readable, and until then the reason why it isn't. */
export function StorageGate({ children }: { children: ReactNode }) {
  const [storage, setStorage] = useState<StorageState>({ state: 'opening' })

  const fail = useCallback((error: unknown) => {
    console.warn('[Tavolin] 学习数据没打开：', error)
    const reason = error instanceof Error ? error.message : String(error)
    setStorage({ state: 'failed', code: storageFailureOf(error), reason })
  }, [])
  const open = useCallback(() => {
    openStorage(() => setStorage({ state: 'openElsewhere' }))
      .then(() => {
        ensureLiveMode()
        setStorage({ state: 'ready' })
      })
      .catch(fail)
  }, [fail])
  useEffect(open, [open])

  const startAnew = () => {
    setStorage({ state: 'opening' })
    setDamagedAside().then(open, fail)
  }

  switch (storage.state) {
    case 'ready':
      return children
    case 'opening':
      return <StartMessage />
    case 'openElsewhere':
      return (
        <StartMessage title="已经在别的标签页打开" advice="关掉那个标签页，这里会自动接着打开。" />
      )
    case 'failed': {
      const { title, advice } = FAIL_TEXT[storage.code]
      return (
        <StartMessage
          title={title}
          advice={advice ?? storage.reason}
          action={
            storage.code === 'damaged'
              ? { label: '另存一份，重新开始', onPress: startAnew }
              : undefined
          }
        />
      )
    }
  }
}
