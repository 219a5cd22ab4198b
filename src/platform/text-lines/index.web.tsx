import { useEffectEvent, useLayoutEffect, useRef } from 'react'
import { Text, type TextStyle } from 'react-native'
import type { LinesTextProps } from './types'
import { watchLines } from './watch-lines'

export function LinesText({ onLines, indent, style, ...props }: LinesTextProps) {
  const { numberOfLines, ellipsizeMode } = props
  const view = useRef<Text>(null)
  const report = useEffectEvent(onLines ?? (() => {}))
  const isAsked = onLines !== undefined

  useLayoutEffect(() => {
    if (!isAsked) return
    const element = view.current as unknown as HTMLElement
    return watchLines(element, { numberOfLines, ellipsizeMode, indent }, lines => report(lines))
  }, [isAsked, numberOfLines, ellipsizeMode, indent])

  // Styles that only a browser knows.
  const textIndent = indent ? ({ textIndent: `${indent}px` } as TextStyle) : undefined
  const textOverflow =
    ellipsizeMode === 'clip' ? ({ textOverflow: 'clip' } as TextStyle) : undefined
  return <Text {...props} ref={view} style={[style, textIndent, textOverflow]} />
}
