import { useEffect, useState } from 'react'
import type { StudyCue } from '@/analysis/item-study'
import { useCanUse } from '@/core/gate/gate'
import { writtenLine } from '@/translate/dict/lookup'
import { mt, mtPair } from '@/translate/mt'
import { useMtStatus } from '@/translate/mt-stores'

/** The Chinese of a line: what came with it, or else a machine's. */
export function useLineZh(cue: StudyCue | null, isDemo: boolean): string | undefined {
  const [machine, setMachine] = useState<{ text: string; zh: string }>()
  const canUse = useCanUse()
  const isOn = useMtStatus(({ status }) => status?.enabled ?? false)
  const text = cue && !cue.zh && !isDemo && canUse && isOn ? writtenLine(cue) : null
  useEffect(() => {
    if (text === null) return
    let isWanted = true
    mt.translate({ task: 'translate', text, ...mtPair() }).then(answer => {
      if (isWanted && 'text' in answer) setMachine({ text, zh: answer.text })
    })
    return () => {
      isWanted = false
    }
  }, [text])
  return cue?.zh || (machine?.text === text ? machine?.zh : undefined)
}
