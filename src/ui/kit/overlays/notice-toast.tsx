import { useState } from 'react'
import { useNotice } from '@/core/state/notice'
import { Toast } from './toast'

type Props = {
  /** From the bottom of its parent, unless the notice itself says where it goes. */
  bottom?: number
}

/** What the app has to say in passing. A newer notice takes the place of the one on show. */
export function NoticeToast({ bottom }: Props) {
  const { notice, clear } = useNotice()
  if (!notice) return null
  const { id, text } = notice
  return (
    <Toast
      isNotice
      key={id}
      text={text}
      bottom={notice.bottom ?? bottom}
      onDone={() => clear(id)}
    />
  )
}

/** What comes of a choice while the menu stays open: the app's own toast lies in the dark then. */
export function AnswerToast() {
  const [before] = useState(() => useNotice.getState().notice?.id)
  const isAnswer = useNotice(({ notice }) => notice !== null && notice.id !== before)
  return isAnswer && <NoticeToast />
}
