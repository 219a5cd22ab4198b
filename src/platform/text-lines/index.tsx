import { type HostInstance, Text } from 'react-native'
import { fromAndroid, WORD_JOINER } from './android-lines'
import type { LinesTextProps } from './types'

export function LinesText(props: LinesTextProps) {
  const { parts, look, style, indent, heading, lang, hyphenates, onLines, ...rest } = props
  const { numberOfLines, ellipsizeMode } = rest
  return (
    <Text
      // Remounts the view, because Android reports the same lines only once for each view.
      key={`${numberOfLines} ${ellipsizeMode}`}
      {...rest}
      accessibilityRole={heading && 'header'}
      android_hyphenationFrequency={hyphenates ? 'normal' : 'none'}
      textBreakStrategy={look.textAlign === 'center' ? 'balanced' : 'highQuality'}
      allowFontScaling={false}
      style={[look, style]}
      onTextLayout={
        onLines &&
        (({ nativeEvent, currentTarget }) =>
          onLines(
            fromAndroid(nativeEvent.lines, widthOf(currentTarget), { numberOfLines, indent }),
          ))
      }
    >
      {indent ? <Indent width={indent} /> : null}
      {parts.map(({ text, look }, index) =>
        look ? (
          <Text key={index.toString()} allowFontScaling={false} style={look}>
            {text}
          </Text>
        ) : (
          text
        ),
      )}
    </Text>
  )
}

/** Returns the width from layout, without transforms, or 0 if the view is gone. */
function widthOf(view: HostInstance): number {
  let width = 0
  view.measureLayout(view, (_x, _y, layoutWidth) => {
    width = layoutWidth
  })
  return width
}

/**
 * Makes the space with letter spacing. Android 15 and later drop half of it at the edge of a line,
 * so a joiner without any comes first.
 */
function Indent({ width }: { width: number }) {
  return (
    <>
      <Text style={{ letterSpacing: 0 }}>{WORD_JOINER}</Text>
      <Text style={{ letterSpacing: width }}>{WORD_JOINER}</Text>
    </>
  )
}
