import { useEffect, useState } from 'react'
import { mt, mtPair } from './mt'

/** A line in Chinese, by machine; null asks for none. */
export function useMachineZh(text: string | null): string | undefined {
  const [known, setKnown] = useState<{ text: string; zh: string }>()
  useEffect(() => {
    if (text === null) return
    let isWanted = true
    mt.translate({ task: 'translate', text, ...mtPair() }).then(answer => {
      if (isWanted && 'text' in answer) setKnown({ text, zh: answer.text })
    })
    return () => {
      isWanted = false
    }
  }, [text])
  return known?.text === text ? known?.zh : undefined
}
