import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { AuditScope, useAuditOn } from '@/design/audit/measure'
import { useTheme } from '@/design/theme'
import { ROUTE_OF, type ScreenCode, STEM } from '@/nav/codes'
import { PageCode, SwitchTaker } from '@/nav/page-code'
import { Tap } from '@/nav/tap'
import { CONTROLS, type Control, OTHER } from '@/registry'
import type { ControlKind, OtherEntry } from '@/registry/types'
import { TapSlider } from '@/ui/kit/slider'
import { TapInput } from '@/ui/kit/tap-input'

type Props = {
  code: ScreenCode
  /** Called when the user opens another code of the same route. */
  onSwitch?: (code: ScreenCode) => void
}

/** Stands in for a screen that isn't built yet. Its controls already work. */
export const Placeholder = ({ code, onSwitch }: Props) => (
  <PageCode value={code}>
    {onSwitch && <SwitchTaker route={ROUTE_OF[code]} code={code} onSwitch={onSwitch} />}
    <PlaceholderBody code={code} />
  </PageCode>
)

export function PlaceholderBody({ code }: { code: ScreenCode }) {
  const { c } = useTheme()
  const auditOn = useAuditOn()
  // The tab bar and the mini player are rendered by the app.
  const controls = CONTROLS[code].filter(({ name }) => !/^(tab|mini)\./.test(name))
  return (
    <AuditScope on={auditOn} value={{ page: code }}>
      <ScrollView
        testID={`screen.${code}`}
        style={{ backgroundColor: c.bg }}
        contentContainerStyle={styles.content}
      >
        <Text allowFontScaling={false} style={[styles.code, { color: c.text }]}>
          {code}
        </Text>
        <Label color={c.text3}>{STEM[code]}</Label>
        {controls.map(row => (
          <ControlRow key={row.index} code={code} row={row} />
        ))}
        {OTHER[code].map(row => (
          <OtherRow key={`ot${row.n}`} code={code} row={row} />
        ))}
        <View style={styles.end} />
      </ScrollView>
    </AuditScope>
  )
}

function ControlRow({ code, row }: { code: ScreenCode; row: Control }) {
  const { c } = useTheme()
  const { name, kind, input, label } = row
  const isOff = kind === 'covered' || kind === 'disabled'
  if (input === 'text') {
    return <TapInput code={code} k={name} style={[styles.row, styles.label, { color: c.text }]} />
  }
  const text = <Label color={isOff ? c.text3 : c.text}>{label}</Label>
  return input === 'range' ? (
    <TapSlider code={code} k={name} value={0.5} onChange={nothing}>
      {text}
    </TapSlider>
  ) : (
    <Tap code={code} k={name} onPress={handlerFor(kind)} style={styles.row}>
      {text}
    </Tap>
  )
}

function OtherRow({ code, row }: { code: ScreenCode; row: OtherEntry }) {
  const { c } = useTheme()
  return (
    <Tap code={code} ot={row.n} onPress={handlerFor(row.kind)} style={styles.row}>
      <Label color={c.text3}>{row.what}</Label>
    </Tap>
  )
}

const nothing = () => {}

/** Controls that change their screen's state need a handler to count as enabled. */
const handlerFor = (kind: ControlKind) => (kind === 'state' ? nothing : undefined)

const Label = ({ color, children }: { color: string; children: string }) => (
  <Text allowFontScaling={false} style={[styles.label, { color }]}>
    {children}
  </Text>
)

const styles = StyleSheet.create({
  content: { alignItems: 'center', paddingTop: 80, gap: 8 },
  code: { fontSize: 34, fontWeight: '600' },
  label: { fontSize: 15 },
  row: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 16 },
  end: { height: 160 },
})
