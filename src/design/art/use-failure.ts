import { useEffect, useState } from 'react'
import { network } from '@/platform/network'

/** Whether a picture failed to load. Retries when the device is back online. */
export function useFailure(): [hasFailed: boolean, fail: () => void] {
  const [hasFailed, setHasFailed] = useState(false)
  useEffect(
    () => (hasFailed ? network.onReturn(() => setHasFailed(false)) : undefined),
    [hasFailed],
  )
  return [hasFailed, () => setHasFailed(true)]
}
