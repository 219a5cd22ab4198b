import { Text } from 'react-native'
import { fromAndroid, WORD_JOINER } from './android-lines'
import type { LinesTextProps } from './types'

export function LinesText({ onLines, indent, children, ...props }: LinesTextProps) {
  const { numberOfLines, ellipsizeMode } = props
  return (
    <Text
      // The phone reports equal lines once for each view.
      key={`${numberOfLines} ${ellipsizeMode}`}
      {...props}
      onTextLayout={
        onLines &&
        (({ nativeEvent }) => onLines(fromAndroid(nativeEvent.lines, { numberOfLines, indent })))
      }
    >
      {indent ? <Indent width={indent} /> : null}
      {children}
    </Text>
  )
}

/**
 * Android 15 and later leave out half of the letter spacing at the edge of a line, so a joiner
 * without any stands before the one that makes the room.
 */
function Indent({ width }: { width: number }) {
  return (
    <>
      <Text style={{ letterSpacing: 0 }}>{WORD_JOINER}</Text>
      <Text style={{ letterSpacing: width }}>{WORD_JOINER}</Text>
    </>
  )
}
