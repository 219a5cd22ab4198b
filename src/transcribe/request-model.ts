import { viaCellular } from '@/downloads/cellular-ask'
import { downloadLocalModel, type LocalModel } from './local-models'

/** Installs a model because the user wants it. */
export const requestModel = (model: LocalModel): Promise<void> =>
  viaCellular('model', [model], () => void downloadLocalModel(model))
