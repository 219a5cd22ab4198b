import type { ReactNode } from 'react'
import { layout } from '@/design/tokens'
import type { ScreenCode } from '@/nav/codes'
import { SwitchTaker } from '@/nav/page-code'
import { ModalTop } from '@/ui/kit/modal-top'
import { Screen } from '@/ui/kit/screen'
import { IconButton } from '@/ui/kit/top-bar'
import { CodeGate } from '@/ui/pages/code-gate'
import { AddHome, type AddHomeProps } from './AddHome'
import { AddResult, type AddResultProps, type LinkResult } from './AddResult'
import { type AddCode, isAddCode } from './add-codes'
import { FilterSheet } from './FilterSheet'

type Props = {
  code: AddCode
  requested: ScreenCode | null
  onSwitch: (code: AddCode) => void
  home: AddHomeProps
  genres: readonly string[]
  onPickGenre: (genre: string | null) => void
  /** Shown instead of `home`. */
  result: LinkResult | null
  subscription: Omit<AddResultProps, 'result' | 'onClear'>
  /** Overlays. */
  children?: ReactNode
}

/** The page for adding a subscription. */
export function AddPage(props: Props) {
  const { code, requested, onSwitch, home, genres, onPickGenre, result, subscription } = props
  const { chart } = home
  return (
    <CodeGate code={code} requested={requested}>
      <SwitchTaker route="add" code={code} onSwitch={next => isAddCode(next) && onSwitch(next)} />
      <Screen
        code={code}
        bottomInset={layout.homeBottom}
        chrome={
          code === 'H50h' && (
            <FilterSheet
              title={chart?.title ?? ''}
              genres={genres}
              value={chart?.genre ?? null}
              onPick={onPickGenre}
            />
          )
        }
      >
        <ModalTop title="添加订阅" left={<IconButton icon="close" tap={{ k: 'close' }} />} />
        {result ? (
          <AddResult {...subscription} result={result} onClear={() => onSwitch('H50')} />
        ) : (
          <AddHome {...home} />
        )}
      </Screen>
      {props.children}
    </CodeGate>
  )
}
