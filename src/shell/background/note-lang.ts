import { noteLang } from '@/core/ui-lang/ui-lang'
import { useRoutine } from '../use-routine'

export const useNoteLang = () => useRoutine(noteLang)
