import type { SourceKey } from '@/core/db/keys'
import { asIs } from '@/core/ui-lang/ui-lang'
import type { MoreItem } from '@/ui/kit/overlays/more-menu'
import {
  canStep,
  canStepFolder,
  folderOf,
  SORTS,
  type Step,
  type SubsFolder,
  type SubsLayout,
  type SubsRow,
} from './layout'
import { subsLayout } from './subs-layout'

export const REMOVE_FOLDER_NOTE = '里面的订阅会回到外面，不会退订。'
export const removeFolderTitle = (name: string) => `删除「${asIs(name)}」？`

/** Menu entries for sorting the subscriptions. */
export const sortMenu = (layout: SubsLayout, onNewFolder: () => void): MoreItem[] => [
  ...SORTS.map(({ sort, label }, index) => ({
    label,
    checked: layout.sort === sort,
    dismiss: true,
    groupStart: index === 0,
    run: () => subsLayout.setSort(sort),
  })),
  { label: '新建文件夹', groupStart: true, run: onNewFolder },
]

/** Menu entries of a source. `onNewFolder` creates a folder and moves the source into it. */
export function sourceMenu(
  layout: SubsLayout,
  rows: readonly SubsRow[],
  key: SourceKey,
  onNewFolder: () => void,
): MoreItem[] {
  const current = folderOf(layout, key)
  const others = layout.folders.filter(({ id }) => id !== current)
  return [
    ...others.map(({ id, name }) => ({
      label: `移到「${asIs(name)}」`,
      run: () => subsLayout.moveTo(rows, key, id),
    })),
    ...(current === null
      ? []
      : [{ label: '移出文件夹', run: () => subsLayout.moveTo(rows, key, null) }]),
    { label: '新建文件夹并移入', run: onNewFolder },
    ...stepItems(layout, canStep(layout, rows, key), step => subsLayout.step(rows, key, step)),
  ]
}

export const folderMenu = (
  layout: SubsLayout,
  { id }: SubsFolder,
  onRename: () => void,
  onRemove: () => void,
): MoreItem[] => [
  { label: '重命名', run: onRename },
  ...stepItems(layout, canStepFolder(layout, id), step => subsLayout.stepFolder(id, step)),
  { label: '删除文件夹', groupStart: true, run: onRemove },
]

/** Entries for moving up and down, which only make sense in the manual order. */
function stepItems(
  { sort }: SubsLayout,
  { up, down }: { up: boolean; down: boolean },
  run: (step: Step) => void,
): MoreItem[] {
  if (sort !== 'manual') return []
  return [
    ...(up ? [{ label: '上移', groupStart: true, run: () => run(-1) }] : []),
    ...(down ? [{ label: '下移', groupStart: !up, run: () => run(1) }] : []),
  ]
}
