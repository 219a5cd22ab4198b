import { deleteClip } from '@/clips/clip-store'
import { CLIP_FOLDER_TEXT } from '@/clips/clip-text'
import {
  MAX_FOLDER_NAME,
  removeClipFolder,
  renameClipFolder,
} from '@/core/db/accessors/clip-folders'
import { db } from '@/core/db/open'
import { asIs } from '@/core/ui-lang/ui-lang'
import { NameSheet } from '@/ui/kit/overlays/name-sheet'
import { Question } from '@/ui/kit/overlays/question'
import { moveClipToNewFolder } from './clip-actions'
import type { ClipTask } from './clip-menus'

type Props = { task: ClipTask; onClose: () => void }

/** Asks for a folder's name, or for confirmation before something is deleted. */
export function ClipDialog({ task, onClose }: Props) {
  switch (task.kind) {
    case 'newFolder':
      return (
        <FolderName
          title={CLIP_FOLDER_TEXT.newTitle}
          onName={name => moveClipToNewFolder(task.clipId, name)}
          onClose={onClose}
        />
      )
    case 'renameFolder':
      return (
        <FolderName
          title={CLIP_FOLDER_TEXT.rename}
          initial={task.folder.name}
          onName={name => renameClipFolder(db, task.folder.id, name)}
          onClose={onClose}
        />
      )
    case 'removeClip':
      return (
        <Question
          title="删除这条摘录？"
          lines={['摘录只存在这台手机上，删除后找不回来。']}
          answer="删除"
          spokenAnswer="删除这条摘录"
          onAnswer={() => deleteClip(db, task.clipId)}
          onClose={onClose}
        />
      )
    case 'removeFolder':
      return (
        <Question
          title={`${CLIP_FOLDER_TEXT.remove}「${asIs(task.folder.name)}」？`}
          lines={[CLIP_FOLDER_TEXT.removeNote]}
          answer="删除"
          spokenAnswer={CLIP_FOLDER_TEXT.remove}
          onAnswer={() => removeClipFolder(db, task.folder.id)}
          onClose={onClose}
        />
      )
  }
}

type FolderNameProps = {
  title: string
  initial?: string
  onName: (name: string) => void
  onClose: () => void
}

const FolderName = ({ title, initial = '', onName, onClose }: FolderNameProps) => (
  <NameSheet
    title={title}
    label={CLIP_FOLDER_TEXT.nameLabel}
    initial={initial}
    maxLength={MAX_FOLDER_NAME}
    onSubmit={name => {
      onName(name)
      onClose()
    }}
    onClose={onClose}
  />
)
