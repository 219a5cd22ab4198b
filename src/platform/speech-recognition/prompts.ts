/** Prompts with punctuation, which Whisper then uses too. */
export const PROMPTS: Partial<Record<string, string>> = {
  ja: 'はい、こんにちは。今日はいい天気ですね。そうですね、ありがとうございます。',
  zh: '你好，今天天气不错。是的，谢谢。',
}
