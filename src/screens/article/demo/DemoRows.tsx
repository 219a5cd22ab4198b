import { StyleSheet, View } from 'react-native'
import { useTheme } from '@/design/theme'
import { layout, radius } from '@/design/tokens'
import { useNamedGroup } from '@/ui/kit/named-group'
import { ArticleLine } from '@/ui/transcript/ArticleLine'
import { tokensOf } from '../cue-parts'
import { currentTaps, firstOther, lineTap } from '../Rows'
import type { ArticlePage } from '../use-article-page'

/** The rows as designed. */
export function DemoRows({ page }: { page: ArticlePage }) {
  const { view, act, isStudy, code } = page
  const { lines } = view
  const { c } = useTheme()
  const current = isStudy ? page.row?.index : undefined
  return (
    <View
      {...useNamedGroup('正文')}
      style={[styles.panel, { backgroundColor: c.panel, borderColor: c.line }]}
    >
      {lines.map(row => {
        const { index, no, saved, cue } = row
        const isCurrent = index === current
        const hasControlNumber = code === 'H53' && index === firstOther(current)
        const tap = lineTap({ act: isStudy ? act : undefined, index, hasControlNumber })
        return (
          <ArticleLine
            key={no}
            no={no}
            saved={saved}
            current={isCurrent}
            tokens={tokensOf(cue, isCurrent)}
            divider={index < lines.length - 1}
            {...(isCurrent ? currentTaps(page, row) : { tap })}
          />
        )
      })}
    </View>
  )
}

const styles = StyleSheet.create({
  panel: {
    marginTop: 12,
    marginHorizontal: layout.pageX,
    borderWidth: 1,
    borderRadius: radius.panel,
    overflow: 'hidden',
  },
})
