import { joinDot } from '@/core/labels'
import type { Settings } from '@/core/settings/settings'
import { artOf } from '@/design/art/art-spec'
import type { FixtureWorld } from '@/scenes/fixtures'

const ART_SIZE = 48

/** Returns what the designed home offers before the first subscription. */
export function newUserView({ onboarding, catalog }: FixtureWorld, level: Settings['level']) {
  const { levels, demo, recommend } = onboarding
  const { range = '' } = levels.find(({ key }) => key === (level ?? 'intermediate')) ?? {}
  return {
    sample: joinDot(demo.title, `${demo.minutes} 分`),
    recTitle: `适合 ${range} 的节目`,
    recs: recommend.flatMap(key => {
      const show = catalog.find(show => show.key === key)
      if (!show) return []
      const { title, art, level, tags, frequency, sourceKey = key } = show
      return {
        key,
        art: artOf(art, ART_SIZE),
        title,
        level,
        meta: joinDot(...tags, frequency),
        params: { id: sourceKey },
        /** The show to subscribe to after signing in. */
        gate: { source: key },
      }
    }),
  }
}

export type NewUserView = ReturnType<typeof newUserView>
