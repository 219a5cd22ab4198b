import type { StudyCue } from '@/analysis/item-study'

/** An item with the lines that the demo world has of it. */
export type DemoStudy = { itemKey: string; cues: StudyCue[] }
