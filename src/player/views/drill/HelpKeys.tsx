import { useDrillTexts } from '../../study/drill-texts'
import { RoundKey } from './DrillBar'

type Props = { onHint(): void; onSkip?(): void }

/** What the app's own keyboard has besides its letters, for when the user types on another. */
export function HelpKeys({ onHint, onSkip }: Props) {
  const { skip } = useDrillTexts()
  return (
    <>
      <RoundKey icon="explain" tap={{ label: '提示', onPress: onHint }} />
      {onSkip && <RoundKey icon="next" tap={{ label: skip, onPress: onSkip }} />}
    </>
  )
}
