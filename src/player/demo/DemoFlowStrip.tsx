import { Fragment } from 'react'
import { StyleSheet, View } from 'react-native'
import { Icon } from '@/design/icons/Icon'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import type { ControlTapProps } from '@/nav/tap'
import { HelpButton } from '@/ui/kit/help-button'
import type { FlowView } from '../study/types'
import { Strip, StripChip, StripText } from '../views/drill/strip'

const FLOW_TIP =
  '一句分四步：先听（听几遍跟复读的 ×3 一样），再遮住中文听一遍，再照着读音练习（边听边打），最后听写。每步做完自动往下走，四步走完到下一句。'

type Props = { flow: FlowView; help: ControlTapProps }

/** Shows all steps of the running flow, as in the mock-ups. */
export const DemoFlowStrip = ({ flow, help }: Props) => (
  <Strip label={flow.a11y}>
    <Icon name="flow" size={14} color="text3" />
    {flow.steps.map(({ label, now, parts }, index) => (
      <Fragment key={label}>
        {index > 0 && (
          <TaText raw wrap="nowrap" style={{ ...typo.caption13, color: 'meterOffText' }}>
            ·
          </TaText>
        )}
        {now ? <StripChip on parts={parts} /> : <StripText text={label} />}
      </Fragment>
    ))}
    <View style={styles.gap} />
    <HelpButton tip={FLOW_TIP} tap={help} placement="end" />
  </Strip>
)

const styles = StyleSheet.create({ gap: { flex: 1 } })
