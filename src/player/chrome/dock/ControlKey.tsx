import { StyleSheet, View } from 'react-native'
import { useHasLongWords } from '@/core/ui-lang/ui-lang'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { useTheme } from '@/design/theme'
import { layout, opacity, radius } from '@/design/tokens'
import { Tap, type TapProps } from '@/nav/tap'

type Props = {
  icon?: IconName
  /** Shown below the icon. Screen readers read the label in `tap` instead. */
  label?: string
  /** Shown instead of an icon, such as "0.9×". */
  text?: string
  /** Highlights the key, like a switch that is on. */
  saved?: boolean
  disabled?: boolean
  tap: TapProps
}

export function ControlKey({ icon, label, text, saved, disabled, tap }: Props) {
  const { c } = useTheme()
  const hasLongWords = useHasLongWords()
  return (
    <Tap
      {...tap}
      selected={saved}
      disabled={disabled || tap.disabled}
      style={[styles.target, disabled && styles.disabled]}
    >
      <View testID="control.key" style={styles.key}>
        {saved && (
          <View
            style={[
              styles.lit,
              hasLongWords && label !== undefined && styles.wide,
              { backgroundColor: c.rowCurrent, borderColor: c.track },
            ]}
          />
        )}
        {icon && <Icon name={icon} size={label === undefined ? 24 : 20} />}
        {label !== undefined && (
          <View style={styles.label}>
            <TaText wrap="nowrap" style={{ family: 'cn', size: 11, weight: 400, color: 'text' }}>
              {label}
            </TaText>
          </View>
        )}
        {text !== undefined && (
          <TaText wrap="nowrap" style={{ family: 'mono', size: 15, weight: 600, color: 'text' }}>
            {text}
          </TaText>
        )}
      </View>
    </Tap>
  )
}

type SaveKeyProps = { saved: boolean; label?: string; tap: TapProps }

/** Saves the current line, or removes it again. */
export const SaveKey = ({ saved, label = saved ? '已收藏' : '收藏', tap }: SaveKeyProps) => (
  <ControlKey icon={saved ? 'saved' : 'unsaved'} label={label} saved={saved} tap={tap} />
)

const styles = StyleSheet.create({
  target: { flexShrink: 1 },
  disabled: { opacity: opacity.disabled, pointerEvents: 'none' },
  key: {
    width: layout.key,
    maxWidth: '100%',
    height: layout.key,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
  },
  lit: { ...StyleSheet.absoluteFill, borderWidth: 1, borderRadius: radius.panel },
  wide: { left: -4, right: -4 },
  // In some languages, labels are wider than the key.
  label: { alignSelf: 'stretch', alignItems: 'center', marginHorizontal: -10 },
})
