import { useSegments } from 'expo-router'
import { useEffect } from 'react'
import { useReleaseTokenizerOnBackground } from '@/analysis/tokenizer/release'
import { useFrozen } from '@/core/state/frozen'
import { useAccountKeepAlive } from './background/account-keep-alive'
import { useBackgroundRefresh } from './background/background-refresh'
import { useForegroundRefresh } from './background/foreground-refresh'
import { useGiveBackRoom } from './background/give-back-room'
import { useKeepApp } from './background/keep-app'
import { useKeepPlace } from './background/keep-place'
import { useNewerVersion } from './background/newer-version'
import { useQuietAtWall } from './background/quiet-at-wall'
import { useReadAhead } from './background/read-ahead'
import { useResumeDownloads } from './background/resume-downloads'
import { useResumeImport } from './background/resume-import'
import { useResumeTranscribe } from './background/resume-transcribe'
import { useNotificationTaps } from './notification-taps'
import { useShareInbox } from './share-inbox'
import { useTraceAfter } from './start/startup-trace'
import { enterScreen, useTelemetry } from './telemetry/phone'

/** In the order in which they start. */
const ROUTINES = {
  useReleaseTokenizerOnBackground,
  useReadAhead,
  useForegroundRefresh,
  useResumeTranscribe,
  useResumeDownloads,
  useResumeImport,
  useBackgroundRefresh,
  useNotificationTaps,
  useAccountKeepAlive,
  useShareInbox,
  useKeepApp,
  useKeepPlace,
  useNewerVersion,
  useQuietAtWall,
  useGiveBackRoom,
}

/** What goes on beside the screens for as long as the app runs. */
export function Routines() {
  useTelemetry(!useFrozen())
  return (
    <>
      <ScreenWatch />
      {Object.entries(ROUTINES).map(([name, useRoutine]) => (
        <Routine key={name} name={name} useRoutine={useRoutine} />
      ))}
    </>
  )
}

/** Tells the telemetry which screen is open. */
function ScreenWatch(): null {
  const route = useSegments().join('/')
  useEffect(() => enterScreen(route), [route])
  return null
}

type RoutineProps = { name: string; useRoutine: (enabled: boolean) => void }

function Routine({ name, useRoutine }: RoutineProps): null {
  useRoutine(true)
  useTraceAfter(true, `${name} 排好`)
  return null
}
