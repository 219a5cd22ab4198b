import type { SourceKey } from '@/core/db/keys'
import { FOLDER_NAME_MAX, type SubsFolder, type SubsRow } from '@/feeds/layout/layout'
import { REMOVE_FOLDER_NOTE, removeFolderTitle } from '@/feeds/layout/menus'
import { subsLayout } from '@/feeds/layout/subs-layout'
import { AlertDialog } from '@/ui/kit/overlays/alert-dialog'
import { ModalWindow } from '@/ui/kit/overlays/modal-window'
import { NameSheet } from '@/ui/kit/overlays/name-sheet'

/** An action on folders that needs a name or a confirmation. */
export type FolderTask =
  /** `source` is moved to the new folder. */
  { kind: 'new'; source: SourceKey | null } | { kind: 'rename' | 'remove'; folder: SubsFolder }

type Props = {
  task: FolderTask
  /** All subscriptions. */
  sources: readonly SubsRow[]
  onClose: () => void
}

/** Asks for a folder's name, or for confirmation before it is removed. */
export function FolderDialog({ task, sources, onClose }: Props) {
  if (task.kind === 'remove') return <RemoveQuestion folder={task.folder} onClose={onClose} />

  function submit(name: string): void {
    if (task.kind === 'rename') subsLayout.renameFolder(task.folder.id, name)
    if (task.kind === 'new') {
      const folder = subsLayout.addFolder(name)
      if (folder && task.source) subsLayout.moveTo(sources, task.source, folder)
    }
    onClose()
  }
  return (
    <NameSheet
      title={task.kind === 'new' ? '新建文件夹' : '重命名'}
      label="名称"
      initial={task.kind === 'new' ? '' : task.folder.name}
      maxLength={FOLDER_NAME_MAX}
      onSubmit={submit}
      onClose={onClose}
    />
  )
}

function RemoveQuestion({
  folder: { id, name },
  onClose,
}: {
  folder: SubsFolder
  onClose(): void
}) {
  function remove(): void {
    subsLayout.removeFolder(id)
    onClose()
  }
  return (
    <ModalWindow onClose={onClose}>
      <AlertDialog
        title={removeFolderTitle(name)}
        message={REMOVE_FOLDER_NOTE}
        actions={[
          { label: '取消', tap: { onPress: onClose } },
          { label: '删除', tap: { onPress: remove }, bold: true, destructive: true },
        ]}
      />
    </ModalWindow>
  )
}
