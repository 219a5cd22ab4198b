import { useEffect, useState } from 'react'

const EVERY_MS = 1000

/** What scripts hold. The phone's engine and some browsers tell. */
type Performance = { memory?: { usedJSHeapSize?: number | null } }

export function memoryNow(): string {
  const bytes = (performance as Performance).memory?.usedJSHeapSize
  return bytes ? `${(bytes / 1_048_576).toFixed(1)} MB` : '读不到'
}

export function useMemoryNow(): string {
  const [memory, setMemory] = useState(memoryNow)
  useEffect(() => {
    const timer = setInterval(() => setMemory(memoryNow()), EVERY_MS)
    return () => clearInterval(timer)
  }, [])
  return memory
}
