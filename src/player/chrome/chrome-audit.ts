import { useAuditMeasure, useAuditOn } from '@/design/audit/measure'

export const CHROME = { layer: 'chrome' } as const

/** In the design audit, measures a bar that floats over the content. */
export function useChromeAudit(testID: string | undefined) {
  const on = useAuditOn()
  const { onLayout } = useAuditMeasure(on, frame =>
    testID ? { ...CHROME, kind: 'chrome', testID, frame } : null,
  )
  return { on, onLayout }
}
