import { useEffect } from 'react'
import { AppState } from 'react-native'
import { listPrep } from '@/core/db/accessors/prep-tasks'
import { db } from '@/core/db/open'
import { isTokenizerLoading, releaseTokenizer } from './service'

// The dictionary is the largest thing that the analysis keeps in memory, and the system first
// closes background apps that use much of it.

/** Frees the tokenizer's memory unless a task needs it. Returns whether it did. */
export async function releaseTokenizerIfIdle(): Promise<boolean> {
  if (listPrep(db).some(task => task.state === 'running')) {
    console.info('[Tavolin] 有准备任务在跑，不放词典')
    return false
  }
  if (isTokenizerLoading()) {
    console.info('[Tavolin] 词典正在加载，不放词典')
    return false
  }
  releaseTokenizer()
  console.info('[Tavolin] 已放掉词典')
  return true
}

export function useReleaseTokenizerOnBackground(): void {
  useEffect(() => {
    const listener = AppState.addEventListener('change', state => {
      if (state !== 'background') return
      releaseTokenizerIfIdle().catch(error => {
        console.warn('[Tavolin] 退到后台时没查成准备任务，这次不放词典：', error)
      })
    })
    return () => listener.remove()
  }, [])
}
