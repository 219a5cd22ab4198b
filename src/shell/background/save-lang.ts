import { saveLangOnChange } from '@/core/ui-lang/ui-lang'
import { useRoutine } from '../use-routine'

export const useSaveLang = () => useRoutine(saveLangOnChange)
