/** Features that are still being tested; users get the ordinary way instead. */
export const TRIAL: Readonly<Record<'fastTranscribe' | 'aiTranslate' | 'aiExplain', boolean>> = {
  fastTranscribe: false,
  aiTranslate: false,
  aiExplain: false,
}

/** Stands where a feature would be that is switched off. */
export const TRIAL_OFF = '测试中，暂不可用'
