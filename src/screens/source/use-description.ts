import type { ComponentProps } from 'react'
import type { SourceView } from '@/feeds/source/types'
import { useDescription } from '@/translate/description'
import type { SkinDescription } from '@/ui/pages/show'
import { useSourceUi } from './source-ui'

/** Returns a source's description, original or in Chinese, or null if it has none. */
export function useSourceDescription(
  source: SourceView,
): ComponentProps<typeof SkinDescription> | null {
  const { key } = source
  const expanded = useSourceUi(state => state.expanded[key]) ?? false
  const isZhWanted = useSourceUi(state => state.zh[key]) ?? false
  const flip = useSourceUi(state => state.flip)
  const description = useDescription(source, isZhWanted, isWanted => {
    if ((useSourceUi.getState().zh[key] ?? false) !== isWanted) flip('zh', key)
  })
  if (!description) return null
  const { text, family, translateLabel, translateTap } = description
  return {
    // Removes empty lines while collapsed, as only a few lines are visible.
    text: expanded ? text : text.replace(/\s*\n\s*/g, '\n'),
    family,
    expanded,
    translateTap,
    expandTap: { k: 'desc.expand', onPress: () => flip('expanded', key) },
    labels: { expand: '展开', collapse: '收起', translate: translateLabel },
  }
}
