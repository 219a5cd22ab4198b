import { type ReactNode, useState } from 'react'
import { PLANNED, ROUTE_OF, type ScreenCode } from '@/nav/codes'
import { requestSwitch } from '@/nav/navigate-ops'
import { PageCode, SwitchTaker } from '@/nav/page-code'
import { Placeholder } from './placeholder'

const isPlanned = (code: ScreenCode) => PLANNED.has(code)

type Props = {
  /** What the screen shows now. */
  code: ScreenCode
  /** What it was opened for, from `useRequestedCode`. */
  requested: ScreenCode | null
  /** Codes that the screen draws itself, whatever the registry says. */
  hosts?: readonly ScreenCode[]
  /** Codes drawn together with `code`. */
  also?: readonly ScreenCode[]
  children: ReactNode
}

/** The root of every screen: a placeholder stands in for what isn't built yet. */
export function CodeGate({ code, requested, hosts, also, children }: Props) {
  const [switched, setSwitched] = useState<ScreenCode | null>(null)
  const asked = switched ?? requested

  /** Leaves a placeholder; a screen that is there still has to change its own state. */
  function leaveFor(next: ScreenCode): void {
    setSwitched(next)
    if (!isPlanned(next)) requestSwitch(next)
  }

  if (asked && isPlanned(asked)) return <Placeholder code={asked} onSwitch={leaveFor} />
  if (isPlanned(code) && !hosts?.includes(code)) {
    return <Placeholder code={code} onSwitch={leaveFor} />
  }
  return (
    <PageCode value={code} also={also}>
      <SwitchTaker route={ROUTE_OF[code]} code={code} onSwitch={setSwitched} accept={isPlanned} />
      {children}
    </PageCode>
  )
}
