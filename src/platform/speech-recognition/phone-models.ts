import type { HubModel } from './model-hub'

type PhoneModel = HubModel & {
  /** Type of the model in sherpa-onnx. */
  kind: 'sense_voice' | 'nemo_transducer'
}

/** Models by the names that the app has for them. */
export const PHONE_MODELS: Record<string, PhoneModel> = {
  sensevoice: {
    repo:
      process.env.EXPO_PUBLIC_SPEECH_SENSEVOICE ||
      'csukuangfj/sherpa-onnx-sense-voice-zh-en-ja-ko-yue-2024-07-17',
    names: ['model.int8.onnx', 'tokens.txt'],
    kind: 'sense_voice',
  },
  parakeet: {
    repo:
      process.env.EXPO_PUBLIC_SPEECH_PARAKEET ||
      'csukuangfj/sherpa-onnx-nemo-parakeet-tdt-0.6b-v3-int8',
    names: ['encoder.int8.onnx', 'decoder.int8.onnx', 'joiner.int8.onnx', 'tokens.txt'],
    kind: 'nemo_transducer',
  },
}
