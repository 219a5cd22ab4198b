import { useAccessibilityLabel } from '@/core/ui-lang/ui-lang'

/** Makes a box a named group: screen readers ignore names of boxes without a role. */
export function useNamedGroup(label: string | undefined) {
  const spoken = useAccessibilityLabel(label)
  return spoken ? ({ role: 'group', 'aria-label': spoken } as const) : undefined
}
