import { useEffect, useState } from 'react'
import { Pressable, StyleSheet, View } from 'react-native'
import { ITEM } from '@/core/state/demo-ids'
import { TaText } from '@/design/text/TaText'
import { type TypoSpec, typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { canType, targetOf } from '@/player/study/targets'
import { sel } from '@/scenes/demo'
import { playTyping } from '@/study/typing/sounds'
import { createPractice } from './practice'

const TICK_MS = 100

const cues = sel.study(ITEM.ep128)!.cues

/** Simulates playback of a demo episode's lines, without sound. */
function createSilentPlayer() {
  let position = cues[0]!.begin
  let playsSince: number | null = null
  const now = () => position + (playsSince === null ? 0 : Date.now() - playsSince)
  return {
    get now() {
      return now()
    },
    get paused() {
      return playsSince === null
    },
    pause() {
      position = now()
      playsSince = null
    },
    playFrom(ms: number) {
      position = ms
      playsSince = Date.now()
    },
  }
}

const firstFrom = (from: number) => cues.findIndex((cue, i) => i >= from && canType(cue))

const isField = (target: EventTarget | null) =>
  target instanceof HTMLElement &&
  (target.isContentEditable || /^(INPUT|TEXTAREA|SELECT)$/.test(target.tagName))

/** Typing practice during playback, on a computer's keyboard. */
export function KeyboardPracticeLab() {
  const { c } = useTheme()
  const [, redraw] = useState(0)
  const [notice, setNotice] = useState('')
  const [practice] = useState(() => {
    const player = createSilentPlayer()
    let current = -1
    const change = () => redraw(count => count + 1)
    const ignore = () => {}
    return createPractice({
      targetOf: line => (cues[line] ? targetOf(cues[line]) : null),
      cues: () => cues,
      hasAnalysis: () => true,
      firstPractisable: firstFrom,
      nextPractisable: line => firstFrom(line + 1),
      playback: () => ({
        currentIndex: current,
        jump(line) {
          current = line
          player.playFrom(cues[line]!.begin)
        },
      }),
      player: () => player,
      now: Date.now,
      hold: ignore,
      muteRepeat: ignore,
      restoreRepeat: ignore,
      active: ignore,
      progress: change,
      flash: setNotice,
      sound: {
        warm: ignore,
        key: () => playTyping('key'),
        pass: () => playTyping('pass'),
        error: () => playTyping('error'),
      },
      onChange: change,
    })
  })
  useEffect(() => {
    const onKey = (event: KeyboardEvent) => {
      const { key, ctrlKey, metaKey, altKey, target } = event
      const isForOthers = ctrlKey || metaKey || altKey || isField(target)
      if (practice.key({ key, isForOthers })) event.preventDefault()
    }
    globalThis.addEventListener('keydown', onKey)
    const clock = setInterval(practice.tick, TICK_MS)
    return () => {
      globalThis.removeEventListener('keydown', onKey)
      clearInterval(clock)
      practice.destroy()
    }
  }, [practice])

  const { pos, keys, error } = practice.progress
  const runs = practice.view?.flatMap(({ chars }) =>
    chars.map(({ ch, unit }) => {
      const isTyped = unit < pos
      return { kind: 'text', text: ch, style: { color: isTyped ? 'text' : 'text3' } } as const
    }),
  )
  return (
    <View style={[styles.page, { backgroundColor: c.bg }]}>
      <Pressable role="button" onPress={practice.toggle}>
        <TaText raw style={NOTE}>
          {practice.on ? '停' : '开始'}
        </TaText>
      </Pressable>
      <TaText raw style={NOTE} testID="practice.state">
        {practice.state}
      </TaText>
      <TaText raw style={LINE} runs={runs ?? []} testID="practice.line" />
      <TaText raw style={error ? { ...NOTE, color: 'alertDestructive' } : NOTE}>
        {keys}
      </TaText>
      <TaText raw style={NOTE} testID="practice.notice">
        {notice}
      </TaText>
    </View>
  )
}

const NOTE: TypoSpec = { ...typo.body, color: 'text' }
const LINE: TypoSpec = { family: 'jp', size: 22, weight: 600, lineHeight: 1.6, color: 'text3' }

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'flex-start', gap: 16, padding: 32 },
})
