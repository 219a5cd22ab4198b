import { type CSSProperties, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { WORD_JOINER } from './android-lines'
import { classOf, cssOf } from './looks'
import { readLines } from './read-lines'
import type { LaidOutLine, LinesTextProps, TextLook } from './types'
import { readAgain, watchLines } from './watch-lines'

// Removes the word joiners from copied text, because a search elsewhere wouldn't find a word with
// them.
globalThis.document?.addEventListener('copy', event => {
  const text = getSelection()?.toString() ?? ''
  if (!text.includes(WORD_JOINER)) return
  event.clipboardData?.setData('text/plain', text.replaceAll(WORD_JOINER, ''))
  event.preventDefault()
})

/** Uses plain elements: a `Text` of react-native-web takes several times as long. */
export function LinesText(props: LinesTextProps) {
  const { parts, look, numberOfLines, ellipsizeMode, onLines } = props
  const view = useRef<HTMLDivElement>(null)
  const read = useEffectEvent((size: ResizeObserverSize) => readLines(view.current!, size, props))
  const report = useEffectEvent((lines: LaidOutLine[]) => onLines?.(lines))
  const isObserved = onLines !== undefined

  // A new text may break differently within the same size.
  // biome-ignore lint/correctness/useExhaustiveDependencies: these decide where the text breaks.
  useLayoutEffect(() => readAgain(view.current!), [parts, look])

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new limit is reported again.
  useLayoutEffect(() => {
    if (isObserved) return watchLines(view.current!, { read, report })
  }, [isObserved, numberOfLines, ellipsizeMode])

  return (
    <div
      ref={view}
      dir="auto"
      lang={props.lang}
      className={`lines-text ${props.hyphenates ? 'lines-text-hyphens ' : ''}${limitClass(props)}${classOf(cssOf(look))}`}
      style={ownStyle(props)}
      data-testid={props.testID}
      {...ariaProps(props)}
    >
      {parts.map(({ text, look }, index) =>
        look ? (
          <span key={index.toString()} className={classOf(cssOf(look))}>
            {text}
          </span>
        ) : (
          text
        ),
      )}
    </div>
  )
}

function limitClass({ numberOfLines = 0, ellipsizeMode }: LinesTextProps): string {
  if (numberOfLines > 1) return 'lines-text-clamp '
  if (numberOfLines === 0) return ''
  return ellipsizeMode === 'clip' ? 'lines-text-one ' : 'lines-text-one lines-text-cut '
}

function ownStyle(props: LinesTextProps): CSSProperties | undefined {
  const { style, indent, numberOfLines = 0 } = props
  if (!style && !indent && numberOfLines <= 1) return undefined
  return {
    ...(style as CSSProperties),
    textIndent: indent || undefined,
    ...(numberOfLines > 1 && clampStyle(numberOfLines, props.look)),
  }
}

/**
 * Hides the tallest letters of the next line, which the browser still draws: they would show in the
 * bottom padding.
 */
function clampStyle(numberOfLines: number, { paddingVertical }: TextLook): CSSProperties {
  const halfPadding = Number(paddingVertical ?? 0) / 2
  return {
    WebkitLineClamp: numberOfLines,
    paddingBlockEnd: halfPadding,
    marginBlockEnd: -halfPadding,
  }
}

/** Returns ARIA attributes. Only elements with a role can have a label that replaces their text. */
function ariaProps({ accessibilityLabel: label, heading }: LinesTextProps) {
  if (heading) return { role: 'heading', 'aria-level': heading, 'aria-label': label }
  return label === undefined ? undefined : { role: 'img', 'aria-label': label }
}
