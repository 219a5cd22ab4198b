import { DAY_MS } from '@/core/day'
import { type BookAudio, librivoxBookUrl, readLibrivoxBook } from '../sources/librivox'
import { answerFor } from './answers'
import { BookError } from './failure'
import { fetchText } from './fetch-text'

const MAX_AGE_MS = 7 * DAY_MS

/** Returns the chapters of a recording. Rejects with an error that `failureOf` understands. */
export async function bookAudio(librivoxId: number): Promise<BookAudio> {
  const answer = await answerFor(`audio:${librivoxId}`, MAX_AGE_MS, async () => {
    const json = await fetchText(librivoxBookUrl(librivoxId))
    read(json)
    return json
  })
  return read(answer)
}

function read(json: string): BookAudio {
  const audio = readLibrivoxBook(json)
  if (!audio) throw new BookError('empty')
  return audio
}
