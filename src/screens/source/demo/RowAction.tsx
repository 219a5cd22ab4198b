import type { RowAction as Action } from '@/feeds/source/types'
import type { ControlTapProps } from '@/nav/tap'
import { Button, CircleButton, TextButton } from '@/ui/kit/buttons'
import { SkinCircle } from '@/ui/pages/source-parts'
import { SmallOutline } from '../RowAction'

type Props = { action: Action; tap?: ControlTapProps; skin: boolean }

/** The button at the right end of an item's row. */
export function RowAction({ action, tap: given, skin }: Props) {
  const { kind, label } = action
  const tap = { label, ...given }
  switch (kind) {
    case 'play':
      return skin ? (
        <SkinCircle icon="play" on={action.variant === 'primary'} tap={tap} />
      ) : (
        <CircleButton icon="play" size={36} variant={action.variant} tap={tap} />
      )
    case 'stop':
      return skin ? (
        <SkinCircle icon="stop" iconSize={13} tap={tap} />
      ) : (
        <CircleButton icon="stop" iconSize={13} size={36} variant="outline" tap={tap} />
      )
    case 'download':
      return skin ? (
        <SkinCircle icon="data" tap={tap} />
      ) : (
        <CircleButton icon="download" size={36} variant="outline" tap={tap} />
      )
    case 'retry':
      return <Button label={label} icon="reload" height={32} variant="outline" tap={tap} />
    case 'origin':
      return <TextButton label={label} iconAfter="openLink" size={12} tap={tap} />
    case 'pickSubs':
      return <SmallOutline label={label} tap={tap} />
  }
}
