import { useEffect, useState } from 'react'
import { useAccount } from '@/core/gate/account-state'
import { useGate } from '@/core/gate/gate'
import { sceneNow, useFrozen, useScene } from '@/core/state/frozen'
import { patchDemo, sel, useDemo } from '@/scenes/demo'
import { service } from './account'

/** Whether sign-in screens call the account service, which designed screens never do. */
export function useLiveAuth(): boolean {
  const [isScene, isFrozen] = [useScene(), useFrozen()]
  return !isScene && !isFrozen
}

/** Whether the account service answers at its second address only. */
export function useViaMirror(isLive: boolean): boolean {
  const [isViaMirror, setViaMirror] = useState(false)
  useEffect(() => {
    if (!isLive) return
    let isWanted = true
    const show = () => isWanted && setViaMirror(service.isViaMirror())
    service.call('GET', '/auth/v1/settings').then(show, show)
    return () => {
      isWanted = false
    }
  }, [isLive])
  return isViaMirror
}

/** After a successful sign-in: carries on with what the user was about to do. */
export function completeLogin(email: string | null = null): void {
  // In live mode the account itself has said so.
  if (sceneNow()) {
    useAccount.getState().setStatus('signedIn')
    if (email) useAccount.setState(({ email: known }) => ({ email: known ?? email }))
  }
  const { pending, close } = useGate.getState()
  close()
  if (!sceneNow()) pending?.resume?.()
  else if (pending?.kind === 'subscribe') subscribeInDemo(pending.sourceKey)
}

function subscribeInDemo(key: string): void {
  const { catalog } = useDemo.getState()
  const show = catalog.find(show => show.sourceKey === key || show.key === key)
  if (!show || sel.source(key)) return
  const { title, art } = show
  const subscribedAt = new Date().toISOString()
  patchDemo(({ sources }) => {
    sources.push({ v: 1, key, kind: 'podcast', title, art, autoPrepare: 'auto', subscribedAt })
  })
}
