import { ConfirmSheet } from './bottom-sheet'
import { ModalWindow } from './modal-window'

type Props = {
  title: string
  /** Explains the consequences. */
  lines: readonly string[]
  answer: string
  /** Accessibility label of the answer, if it should say more. */
  spokenAnswer?: string
  onAnswer: () => void
  onClose: () => void
}

/** Asks for confirmation before something irreversible. Either answer closes it. */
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
