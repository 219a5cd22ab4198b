import { viaCellular } from '@/downloads/cellular-ask'
import { downloadLocalModel, type LocalModel } from './local-models'

/** Installs a model at the user's request. On a mobile network, it asks first. */
export const requestModel = (model: LocalModel): Promise<void> =>
  viaCellular('model', [model], () => void downloadLocalModel(model))
