import type { SpeechCat } from '@/analysis/rules/speech-cats'
import type { Settings } from '@/core/settings/settings'
import { SHOW } from '@/core/state/demo-ids'

// New users see this too, when they choose a level.

export type OnboardingContent = {
  levels: { key: NonNullable<Settings['level']>; name: string; range: string; desc: string }[]
  /** Keys of shows in the catalogue. */
  recommend: string[]
  demo: { title: string; minutes: number }
  sample: { top: { text: string; cat?: SpeechCat }[]; bottom?: string }[]
}

export const ONBOARDING: OnboardingContent = {
  levels: [
    { key: 'beginner', name: '入门', range: 'N5–N4', desc: '慢速、带讲解的学习者节目' },
    { key: 'intermediate', name: '中级', range: 'N3', desc: '日常闲聊能听懂一半' },
    { key: 'advanced', name: '高级', range: 'N2–N1', desc: '想听原汁原味的闲聊和新闻' },
  ],
  recommend: [SHOW.yurutto, SHOW.tonari, SHOW.kansaiken],
  demo: { title: '关西腔闲聊', minutes: 2 },
  sample: [
    { top: [{ text: 'めっちゃ', cat: 'zokugo' }] },
    { top: [{ text: 'うれしい' }], bottom: '嬉しい' },
    { top: [{ text: 'ねん', cat: 'kansai' }, { text: 'けど、' }] },
  ],
}
