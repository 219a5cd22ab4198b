import { useLayoutEffect, useState } from 'react'
import { ScrollView, Text, type TextStyle, View } from 'react-native'
import { LinesText } from '@/platform/text-lines'
import type { LaidOutLine, LinesTextProps } from '@/platform/text-lines/types'

export type Sample = Pick<LinesTextProps, 'numberOfLines' | 'ellipsizeMode' | 'indent'> & {
  runs: { text: string; style?: TextStyle }[]
  style?: TextStyle
  width?: number
  /** Scales the view around the text. */
  scale?: number
}

/** How the browser tests show texts and read what was reported of each. */
const textLab = {
  show: (_samples: Sample[]) => {},
  reports: [] as LaidOutLine[][][],
}

declare global {
  var texts: typeof textLab
}

globalThis.texts = textLab

export function TextLinesLab() {
  const [samples, setSamples] = useState<Sample[]>([])
  useLayoutEffect(() => {
    textLab.show = setSamples
  }, [])
  return (
    <ScrollView testID="texts-ready">
      {samples.map((sample, index) => (
        <SampleText key={index.toString()} sample={sample} index={index} />
      ))}
    </ScrollView>
  )
}

function SampleText({ sample, index }: { sample: Sample; index: number }) {
  const { runs, width = 300, scale = 1, ...props } = sample
  const content = runs.map((run, i) =>
    run.style ? (
      <Text key={i.toString()} style={run.style}>
        {run.text}
      </Text>
    ) : (
      run.text
    ),
  )
  // Like the app's texts, it draws itself once more when it knows its lines.
  const [lines, setLines] = useState<LaidOutLine[]>([])
  const onLines = (lines: LaidOutLine[]) => {
    textLab.reports[index] = [...(textLab.reports[index] ?? []), lines]
    setLines(lines)
  }
  return (
    <View style={{ width, transform: [{ scale }] }}>
      <LinesText {...props} testID="text" onLines={onLines}>
        {content}
      </LinesText>
      <View testID="line-count" accessibilityLabel={String(lines.length)} />
    </View>
  )
}
