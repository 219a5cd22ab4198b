import { type ReactNode, useRef, useState } from 'react'
import {
  type LayoutChangeEvent,
  ScrollView,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import { useFrozen } from '@/core/state/frozen'
import { asIs, toUiLang, useUiLang } from '@/core/ui-lang/ui-lang'
import { TaText } from '@/design/text/TaText'
import type { TextRun } from '@/design/text/ta-layout'
import type { TypoSpec } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { radius, shadow } from '@/design/tokens'
import type { ScreenCode } from '@/nav/codes'
import type { TapProps } from '@/nav/tap'
import { STAY, useBackPress } from '../back-press'
import { Button } from '../buttons'
import { useBottomInset, useBottomPadding } from '../dock-places'
import { useKeyboardHeight } from '../keyboard-height'
import { ModalLayer, Scrim, useCloseAction } from './modal-layer'
import { dragSheet, SheetFrame } from './sheet-frame'

type Variant = 'confirm' | 'menu' | 'list'

const GRABBERS = {
  plain: { borderRadius: 3, marginBottom: 8 },
  confirm: { borderRadius: 2.5, marginBottom: 16 },
  menu: { borderRadius: 2.5, marginBottom: 12 },
  list: { borderRadius: 2.5, marginBottom: 4 },
} satisfies Record<Variant | 'plain', ViewStyle>

type SheetProps = {
  /** Tap on the backdrop, which closes the sheet. Without an action, the sheet stays open. */
  scrimTap: TapProps
  variant?: Variant
  /** Rendered above the content. */
  header?: ReactNode
  contentStyle?: StyleProp<ViewStyle>
  /** Space between the content and the navigation bar or the keyboard, if not the default. */
  below?: number
  /** The code of a sheet that is a designed screen of its own. */
  screen?: ScreenCode
  testID?: string
  accessibilityLabel?: string
  /** Prevents dragging. */
  plain?: boolean
  /** Highest position of the sheet's top edge, measured from the top of the page. */
  topInset?: number
  children?: ReactNode
}

/** A sheet that slides up over the dimmed page. */
export function BottomSheet(props: SheetProps) {
  const { scrimTap, variant, header, contentStyle, screen, testID, plain, children } = props
  const { topInset = 0, accessibilityLabel = '底部弹层' } = props
  const { c } = useTheme()
  const close = useCloseAction(scrimTap)
  useBackPress(close ?? STAY)
  // Keeps an open sheet from remounting when the code for dragging has loaded.
  const [{ DragSheet }] = useState(() => ({ DragSheet: dragSheet.now() }))
  const isFixed = useFrozen() || plain
  const scrolling = useScrollingIfHigh()
  const isMenu = variant === 'menu'
  const paddingBottom = useSpaceBelow(props.below)
  const colors = isMenu
    ? { backgroundColor: c.elevated, borderTopColor: c.track }
    : { backgroundColor: c.panel, borderTopColor: c.line }
  const grabberFill = { backgroundColor: isMenu ? c.highlight : c.track }
  const frame = { testID: screen ? `screen.${screen}` : testID }
  const paddings = [
    styles.content,
    variant !== 'list' && { paddingBottom },
    variant === 'confirm' && styles.confirm,
    contentStyle,
  ]
  const content = (
    <>
      <View style={[styles.grabber, GRABBERS[variant ?? 'plain'], grabberFill]} />
      {header}
      {children}
    </>
  )
  // Lists scroll by themselves.
  const sheet =
    variant === 'list' ? (
      <View {...frame} style={[styles.body, colors, paddings]}>
        {content}
      </View>
    ) : (
      <ScrollView
        {...frame}
        {...scrolling}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={[styles.body, colors, isMenu && styles.low]}
        contentContainerStyle={paddings}
      >
        {content}
      </ScrollView>
    )
  return (
    <ModalLayer label={accessibilityLabel}>
      <Scrim tap={scrimTap} color="dimSheet" />
      {isFixed || !DragSheet ? (
        <SheetFrame top={topInset}>{sheet}</SheetFrame>
      ) : (
        <DragSheet top={topInset} onClose={close}>
          {sheet}
        </DragSheet>
      )}
    </ModalLayer>
  )
}

function useSpaceBelow(below?: number): number {
  const usual = useBottomPadding()
  const covered = Math.max(useBottomInset(), useKeyboardHeight())
  return below === undefined ? usual : covered + below
}

/** Scrolls only if the content is higher than the sheet; otherwise the sheet can be dragged. */
function useScrollingIfHigh() {
  const heights = useRef({ place: 0, content: 0 })
  const [scrollEnabled, setScrollEnabled] = useState(false)
  const note = (known: Partial<typeof heights.current>) => {
    const { place, content } = Object.assign(heights.current, known)
    setScrollEnabled(place > 0 && content > place)
  }
  return {
    scrollEnabled,
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => note({ place: nativeEvent.layout.height }),
    onContentSizeChange: (_width: number, content: number) => note({ content }),
  }
}

type ConfirmProps = {
  title: string
  /** The Japanese part of the title. */
  titleJp?: string
  /** Shown below the title. */
  lines: readonly string[]
  extra?: ReactNode
  cancel: { label?: string; tap: TapProps }
  confirm: { label: string; tap: TapProps }
  scrimTap: TapProps
}

/** A question at the bottom of the page, with two answers. */
export function ConfirmSheet(props: ConfirmProps) {
  const { title, titleJp, lines, extra, cancel, confirm, scrimTap } = props
  // Translated here, because the parts of a split title aren't in the translation table.
  const shownTitle = toUiLang(useUiLang(), title)
  return (
    <BottomSheet variant="confirm" scrimTap={scrimTap} accessibilityLabel={title}>
      <TaText heading={1} style={TITLE} runs={titleRuns(shownTitle, titleJp)} />
      {lines.length > 0 && (
        <View style={styles.lines}>
          {lines.map(line => (
            <TaText
              key={line}
              style={{ family: 'cn', size: 14, weight: 400, lineHeight: 1.6, color: 'text2' }}
            >
              {line}
            </TaText>
          ))}
        </View>
      )}
      {extra}
      <View style={styles.answers}>
        <Button
          flex
          variant="outline"
          height={48}
          label={cancel.label ?? '取消'}
          tap={cancel.tap}
        />
        <Button flex variant="primary" height={48} label={confirm.label} tap={confirm.tap} />
      </View>
    </BottomSheet>
  )
}

const TITLE: TypoSpec = { family: 'cn', size: 18, weight: 700, color: 'text' }

/** Splits a translated title into runs, marked so that names in it aren't translated. */
function titleRuns(title: string, titleJp = ''): TextRun[] {
  const at = titleJp ? title.indexOf(titleJp) : -1
  if (at < 0) return [{ kind: 'text', text: asIs(title) }]
  const runs: TextRun[] = [
    { kind: 'text', text: title.slice(0, at) },
    { kind: 'text', text: titleJp, style: { family: 'jp' } },
    { kind: 'text', text: title.slice(at + titleJp.length) },
  ]
  return runs.filter(run => run.text !== '')
}

const styles = StyleSheet.create({
  body: {
    flexGrow: 0,
    flexShrink: 1,
    borderTopWidth: 1,
    borderTopLeftRadius: radius.sheet,
    borderTopRightRadius: radius.sheet,
    boxShadow: shadow.sheet,
  },
  low: { boxShadow: shadow.sheetLow },
  content: { paddingTop: 8 },
  confirm: { paddingHorizontal: 20 },
  grabber: { flexShrink: 0, alignSelf: 'center', width: 36, height: 5 },
  lines: { marginTop: 8 },
  answers: { flexDirection: 'row', gap: 12, marginTop: 24 },
})
