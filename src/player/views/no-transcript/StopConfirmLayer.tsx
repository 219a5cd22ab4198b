import { useEffect } from 'react'
import { useTranscribeJobs } from '@/transcribe/job-registry'
import { AlertDialog } from '@/ui/kit/overlays/alert-dialog'
import { demoTranscription } from '../../demo/demo-transcription'
import { usePlayerUi } from '../../player-ui'
import type { PlayerProps } from '../../types'
import { liveTranscription } from './live-transcription'
import { useTranscription } from './use-transcription'

/** Asks whether the item shall stay without its transcript. */
export function StopConfirmLayer({ view, ui, tap }: PlayerProps) {
  const { question } = useTranscription(view, ui.transcriptStopped)
  const { set } = usePlayerUi.getState()
  const isOver = useTranscribeJobs(({ jobs }) => !view.demo && !jobs[view.item.key])
  useEffect(() => {
    if (isOver) usePlayerUi.getState().set({ overlay: null })
  }, [isOver])

  const stop = () => {
    if (view.demo) demoTranscription.stop(view.item.key)
    else liveTranscription.cancel(view)
    set({ overlay: null, transcriptStopped: true })
  }
  return (
    <AlertDialog
      icon="stopCircle"
      title="停止转写？"
      message={question}
      actions={[
        {
          label: '继续转写',
          bold: true,
          tap: tap('confirm.resume', () => set({ overlay: null })),
        },
        { label: '停止', tap: tap('confirm.stop', stop) },
      ]}
    />
  )
}
