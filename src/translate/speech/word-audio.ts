import { boundedFolder } from '@/core/files/bounded-folder'

/** Words that were spoken once. They are heard again without the network. */
const spoken = boundedFolder('cache/tts', 3000)

/** Where the audio of a word lies, or will lie. */
export const wordFile = (voice: string, word: string): string =>
  spoken.pathOf(`w:${voice}:${word}`, 'mp3')

export const { keep: keepWord, usage: speechCacheUsage, clear: clearSpeechCache } = spoken
