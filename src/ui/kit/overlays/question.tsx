import { ConfirmSheet } from './bottom-sheet'
import { ModalWindow } from './modal-window'

type Props = {
  title: string
  /** What comes of it. */
  lines: readonly string[]
  answer: string
  /** What the answer does, where it is read out. */
  spokenAnswer?: string
  onAnswer: () => void
  onClose: () => void
}

/** Asks before something is done that can't be taken back. Any answer closes it. */
export function Question({ title, lines, answer, spokenAnswer, onAnswer, onClose }: Props) {
  function confirm(): void {
    onAnswer()
    onClose()
  }
  return (
    <ModalWindow onClose={onClose}>
      <ConfirmSheet
        title={title}
        lines={lines}
        scrimTap={{ chromeID: 'question.backdrop', chromeLabel: '收起', onPress: onClose }}
        cancel={{ tap: { onPress: onClose } }}
        confirm={{ label: answer, tap: { labelOverride: spokenAnswer, onPress: confirm } }}
      />
    </ModalWindow>
  )
}
