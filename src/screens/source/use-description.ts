import type { ComponentProps } from 'react'
import type { SourceView } from '@/feeds/source/types'
import { requestDescZh, useDescZh } from '@/screens/episode/desc-zh'
import type { SkinDescription } from '@/ui/pages/show'
import { useSourceUi } from './source-ui'

/** What a source says of itself, as it is or in Chinese; null for nothing. */
export function useDescription({
  key,
  demo,
  description,
  descriptionZh,
}: SourceView): ComponentProps<typeof SkinDescription> | null {
  const translation = useDescZh(demo ? undefined : description)
  const expanded = useSourceUi(state => state.expanded[key]) ?? false
  const isZhWanted = useSourceUi(state => state.zh[key]) ?? false
  const flip = useSourceUi(state => state.flip)
  if (!description) return null
  const zh = descriptionZh ?? translation.zh
  const isZh = isZhWanted && zh !== undefined
  const text = isZh ? zh : description

  async function translate(text: string): Promise<void> {
    const isThere = await requestDescZh(text)
    if (isThere && !useSourceUi.getState().zh[key]) flip('zh', key)
  }

  function onTranslate(): void {
    if (zh !== undefined) flip('zh', key)
    else if (!demo && description) void translate(description)
  }

  return {
    // Of the few lines that are shown at first, none is wasted.
    text: expanded ? text : text.replace(/\s*\n\s*/g, '\n'),
    family: isZh ? 'cn' : 'jp',
    expanded,
    expandTap: { k: 'desc.expand', onPress: () => flip('expanded', key) },
    translateTap: { k: 'desc.zh', onPress: onTranslate },
    labels: {
      expand: '展开',
      collapse: '收起',
      translate: isZh ? '看原文' : translation.busy ? '翻译中' : '看中文',
    },
  }
}
