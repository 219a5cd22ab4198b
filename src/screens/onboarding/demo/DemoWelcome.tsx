import { StyleSheet, View } from 'react-native'
import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { layout } from '@/design/tokens'
import { follow } from '@/nav/follow-control'
import { useRequestedCode } from '@/nav/page-code'
import { Tap } from '@/nav/tap'
import { CoverTile } from '@/screens/add/CoverTile'
import { Button } from '@/ui/kit/buttons'
import { Screen } from '@/ui/kit/screen'
import { TopBar } from '@/ui/kit/top-bar'
import { CodeGate } from '@/ui/pages/code-gate'
import {
  chooseLevel,
  finishOnboarding,
  type OnboardingView,
  useOnboardingView,
} from './demo-welcome'

/** The designed onboarding, which asks for the user's level of Japanese. */
export function DemoWelcome() {
  const requested = useRequestedCode('onboarding')
  const { sample, sampleLabel, levels, selected, recommend } = useOnboardingView()
  return (
    <CodeGate code="H13" requested={requested}>
      <Screen code="H13" bottomInset={116} chrome={<PlayDemo />}>
        <TopBar right={<Skip />} />
        <Sample words={sample} label={sampleLabel} />
        <View style={styles.title}>
          <TaText style={{ family: 'cn', size: 30, weight: 800, lineHeight: 1.3, color: 'text' }}>
            你的日语大概在哪一档？
          </TaText>
        </View>
        <View
          role="radiogroup"
          aria-label={useAccessibilityLabel('日语水平')}
          style={styles.levels}
        >
          {levels.map(level => (
            <LevelCard key={level.key} level={level} isSelected={level.key === selected} />
          ))}
        </View>
        {recommend.length > 0 && (
          <View style={styles.shows}>
            <TaText style={{ family: 'cn', size: 12, weight: 400, color: 'text3' }}>
              适合这一档
            </TaText>
            <View style={styles.tiles}>
              {recommend.map(({ key, title, art }) => (
                <CoverTile key={key} art={art} size={96} title={title} />
              ))}
            </View>
          </View>
        )}
      </Screen>
    </CodeGate>
  )
}

function Skip() {
  function skip() {
    finishOnboarding()
    follow('H13', 'skip')
  }
  return (
    <Tap k="skip" onPress={skip} box={{ h: layout.hit }} style={styles.skip}>
      <TaText style={{ family: 'cn', size: 15, weight: 400, color: 'text2' }}>跳过</TaText>
    </Tap>
  )
}

function PlayDemo() {
  function play() {
    finishOnboarding()
    follow('H13', 'demo', { demo: '1' })
  }
  return (
    <View style={styles.demo}>
      <Button
        full
        variant="primary"
        height={52}
        weight={700}
        icon="play"
        iconSize={16}
        label="先听一段示范"
        tap={{ k: 'demo', onPress: play }}
      />
    </View>
  )
}

/** Colloquial words, some with their written form. */
function Sample({ words, label }: { words: OnboardingView['sample']; label: string }) {
  return (
    <View accessible role="img" aria-label={label} style={styles.sample}>
      {words.map(({ key, top, bottom }) => (
        <View key={key} style={styles.word}>
          <TaText
            wrap="nowrap"
            runs={top}
            style={{ family: 'jp', size: 24, weight: 700, lineHeight: 1.25, color: 'text' }}
          />
          <View style={styles.written}>
            {bottom !== undefined && (
              <TaText
                wrap="nowrap"
                style={{
                  family: 'jp',
                  size: 12,
                  weight: 400,
                  lineHeight: { px: 16 },
                  color: 'kanjiRead',
                }}
              >
                {bottom}
              </TaText>
            )}
          </View>
        </View>
      ))}
    </View>
  )
}

type LevelCardProps = { level: OnboardingView['levels'][number]; isSelected: boolean }

function LevelCard({ level, isSelected }: LevelCardProps) {
  const { c } = useTheme()
  const { key, name, range, desc } = level
  const border = isSelected
    ? { borderWidth: 1.5, borderColor: c.text }
    : { borderWidth: 1, borderColor: c.line }
  const radio = isSelected
    ? { backgroundColor: c.text }
    : { borderWidth: 1.5, borderColor: c.outline }
  return (
    <Tap
      k={`level.${key}`}
      role="radio"
      checked={isSelected}
      onPress={() => chooseLevel(key)}
      style={[styles.card, { backgroundColor: c.panel }, border]}
    >
      <View style={styles.level}>
        <TaText
          wrap="ellipsis"
          style={{ family: 'cn', size: 16, weight: 700, color: 'text' }}
          runs={[
            { kind: 'text', text: `${name} ` },
            {
              kind: 'text',
              text: range,
              style: { family: 'mono', size: 13, weight: 600, color: 'text2' },
            },
          ]}
        />
        <TaText style={{ family: 'cn', size: 13, weight: 400, color: 'text2' }}>{desc}</TaText>
      </View>
      <View style={[styles.radio, radio]}>
        {isSelected && <Icon name="check" size={14} color="bg" />}
      </View>
    </Tap>
  )
}

const styles = StyleSheet.create({
  skip: { justifyContent: 'center', paddingHorizontal: 12 },
  sample: { flexDirection: 'row', gap: 12, marginTop: 8, marginHorizontal: 24 },
  word: { alignItems: 'flex-start' },
  written: { height: 16 },
  title: { marginTop: 16, marginHorizontal: 24 },
  levels: { gap: 12, marginTop: 16, marginHorizontal: 16 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    padding: 16,
    borderRadius: 12,
  },
  level: { flex: 1, minWidth: 0, gap: 4 },
  radio: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 24,
    height: 24,
    borderRadius: 12,
  },
  shows: { gap: 8, marginTop: 24, marginHorizontal: 24 },
  tiles: { flexDirection: 'row', gap: 16 },
  demo: { position: 'absolute', left: 24, right: 24, bottom: 40 },
})
