import type { StudyCue } from '@/analysis/item-study'

/** An item with those of its lines that the demo data contains. */
export type DemoStudy = { itemKey: string; cues: StudyCue[] }
