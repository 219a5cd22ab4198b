import { useSpoken } from '@/core/ui-lang/ui-lang'

/** Makes a box with a name a group to screen readers, which pass over the names of plain boxes. */
export function useNamedGroup(label: string | undefined) {
  const spoken = useSpoken(label)
  return spoken ? ({ role: 'group', 'aria-label': spoken } as const) : undefined
}
