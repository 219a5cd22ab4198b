import { StyleSheet, View } from 'react-native'
import { useSpoken } from '@/core/ui-lang/ui-lang'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { layout, shadow } from '@/design/tokens'
import { Tap, type TapProps } from '@/nav/tap'
import { STAY, useBackPress } from '../back-press'
import { ModalLayer } from './modal-layer'

type Action = {
  /** Tells the actions of a dialog apart. */
  label: string
  tap: TapProps
  bold?: boolean
  destructive?: boolean
}

type Props = { title: string; message?: string; icon?: IconName; actions: readonly Action[] }

/** A question in the middle of the page, which only its actions close. */
export function AlertDialog({ title, message, icon, actions }: Props) {
  const { c } = useTheme()
  useBackPress(STAY)
  return (
    <ModalLayer label={title}>
      <View testID="alert.scrim" style={[styles.scrim, { backgroundColor: c.dimAlert }]} />
      <View style={styles.centre}>
        <View
          testID="alert.box"
          role="alert"
          aria-label={useSpoken(title)}
          style={[styles.box, { backgroundColor: c.alertFill }]}
        >
          <View style={styles.header}>
            <View style={styles.title}>
              {icon && <Icon name={icon} size={18} color="text2" />}
              <TaText
                align="center"
                style={{ family: 'cn', size: 18, weight: 600, lineHeight: 1.3, color: 'text' }}
              >
                {title}
              </TaText>
            </View>
            {message !== undefined && (
              <View style={styles.message}>
                <TaText
                  align="center"
                  style={{
                    family: 'cn',
                    size: 13,
                    weight: 400,
                    lineHeight: 1.45,
                    color: 'alertText2',
                  }}
                >
                  {message}
                </TaText>
              </View>
            )}
          </View>
          <View style={[styles.actions, { borderTopColor: c.alertSeparator }]}>
            {actions.map((action, index) => (
              <AlertAction key={action.label} {...action} isFirst={index === 0} />
            ))}
          </View>
        </View>
      </View>
    </ModalLayer>
  )
}

function AlertAction({ label, tap, bold, destructive, isFirst }: Action & { isFirst: boolean }) {
  const line = { borderLeftWidth: 0.5, borderLeftColor: useTheme().c.alertSeparator }
  return (
    <Tap {...tap} style={[styles.action, !isFirst && line]}>
      <TaText
        wrap="nowrap"
        style={{
          family: 'cn',
          size: 16,
          weight: bold ? 600 : 400,
          lineHeight: 'normal',
          color: destructive ? 'alertDestructive' : 'text',
        }}
      >
        {label}
      </TaText>
    </Tap>
  )
}

const styles = StyleSheet.create({
  scrim: StyleSheet.absoluteFill,
  centre: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  box: { width: 270, borderRadius: 12, overflow: 'hidden', boxShadow: shadow.popover },
  header: { paddingTop: 20, paddingHorizontal: 16, paddingBottom: 16 },
  title: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  message: { marginTop: 8 },
  actions: { flexDirection: 'row', borderTopWidth: 0.5 },
  action: { flex: 1, height: layout.hit, alignItems: 'center', justifyContent: 'center' },
})
