import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Icon, type IconName } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import type { ColorToken } from '@/design/theme'
import { useTheme } from '@/design/theme'
import { useNamedGroup } from '@/ui/kit/named-group'

// The strip above a study view that shows the current activity.

type StripProps = { label: string; children: ReactNode }

export const Strip = ({ label, children }: StripProps) => (
  <View {...useNamedGroup(label)} style={styles.strip}>
    {children}
  </View>
)

type ChipProps = {
  icon?: IconName
  /** Whether this is the current activity. */
  on: boolean
  /** Numbers are set in the monospaced font. */
  parts: readonly { text: string; mono?: true }[]
  /** Shows a cross, because a tap ends the activity. */
  closes?: boolean
}

export function StripChip({ icon, on, parts, closes }: ChipProps) {
  const { c } = useTheme()
  const color: ColorToken = on ? 'text' : 'text3'
  return (
    <View style={[styles.chip, on && { backgroundColor: c.divider }]}>
      {icon && <Icon name={icon} size={14} color={color} />}
      <TaText
        wrap="nowrap"
        style={{ family: 'cn', size: 13, weight: on ? 600 : 400, color }}
        runs={parts.map(({ text, mono }) => ({
          kind: 'text',
          text,
          style: mono && { family: 'mono', letterSpacing: { px: 0 } },
        }))}
      />
      {closes && <Icon name="closeSmall" size={12} color="text2" />}
    </View>
  )
}

export const StripText = ({ text }: { text: string }) => (
  <TaText wrap="ellipsis" style={{ ...typo.caption13, color: 'text3' }}>
    {text}
  </TaText>
)

const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 22,
    marginTop: 8,
    marginBottom: 12,
    marginHorizontal: 16,
  },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 22,
    paddingHorizontal: 8,
    borderRadius: 11,
  },
})
