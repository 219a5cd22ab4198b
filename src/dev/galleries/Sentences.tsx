import { useState } from 'react'
import { Pressable } from 'react-native'
import { useSettings } from '@/core/settings/settings'
import type { LineCue } from '@/ui/transcript/hits'
import { RubySentence } from '@/ui/transcript/RubySentence'
import { toRubyTokens } from '@/ui/transcript/tokens'
import { Chips, Sample } from './parts'
import { ARABIC, CHINESE, ENGLISH, KANSAI, SPOKEN } from './sample-lines'

const SWITCHES = ['furigana', 'kanji', 'katakanaEnglish', 'colloquial', 'karaoke'] as const

/** The player's sentence. A tap highlights the next word. */
export function Sentences() {
  const { s, set } = useSettings()
  const [word, setWord] = useState(8)
  const next = () => setWord(word + 1)
  const tokensOf = (cue: LineCue, byWord = false) => {
    const currentWord = word % cue.analysis.blocks.length
    return toRubyTokens(cue, { currentWord, readUpTo: 0, byWord })
  }
  return (
    <>
      <Chips
        names={SWITCHES}
        on={SWITCHES.filter(name => s[name])}
        onPress={name => set({ [name]: !s[name as (typeof SWITCHES)[number]] })}
      />
      <Pressable onPress={next} testID="next-word" style={{ gap: 24 }}>
        <Sample name="by phrase">
          <RubySentence tokens={tokensOf(SPOKEN)} />
        </Sample>
        <Sample name="by word, serif, from the edge">
          <RubySentence tokens={tokensOf(SPOKEN, true)} serif align="start" size={20} />
        </Sample>
        <Sample name="read along">
          <RubySentence tokens={tokensOf(SPOKEN)} readAlong />
        </Sample>
        <Sample name="a chosen word">
          <RubySentence
            tokens={toRubyTokens(SPOKEN, { currentWord: null, readUpTo: 14, selected: 13 })}
          />
        </Sample>
        <Sample name="sample of the appearance sheet">
          <RubySentence tokens={tokensOf(SPOKEN, true)} variant="preview" />
        </Sample>
        <Sample name="other lines">
          {[KANSAI, ENGLISH, CHINESE, ARABIC].map(cue => (
            <RubySentence key={cue.text} tokens={tokensOf(cue)} size={20} />
          ))}
        </Sample>
      </Pressable>
    </>
  )
}
