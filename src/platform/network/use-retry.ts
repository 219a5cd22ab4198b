import { useEffect, useEffectEvent } from 'react'
import { network } from '.'

/** Retries what has failed as soon as the network is back. */
export function useRetryOnReturn(hasFailed: boolean, retry: () => void): void {
  const tryAgain = useEffectEvent(retry)
  useEffect(() => (hasFailed ? network.onReturn(() => tryAgain()) : undefined), [hasFailed])
}
