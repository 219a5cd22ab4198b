// The system's text-to-speech voice.

/** `language` is a language tag such as "ja-JP"; some systems write it "ja_JP". */
export type Voice = { name: string; language: string }

export type Speech = {
  /** Empty when the system has none. Rejects when it can't be asked. */
  voices(): Promise<Voice[]>
  /**
   * Speaks at 1 = normal rate, after ending what is being spoken. "done" at the end of the
   * text, "stopped" after `stop` or when the system broke it off; rejects when it failed.
   */
  speak(text: string, language: string, rate: number): Promise<'done' | 'stopped'>
  stop(): void
  /**
   * Until what it returns is called, a longer text is read aloud, also while the app isn't in
   * front. Tells when something else is to be heard: a call, or another app's sound.
   */
  readAloud(onInterrupted: () => void): () => void
}
