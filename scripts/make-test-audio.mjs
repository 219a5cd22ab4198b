// Makes the recordings of the browser tests, which hold the same tones in different encodings.
// Needs ffmpeg.
//   node scripts/make-test-audio.mjs
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { marks, RECORDING_MS } from '../tests/browser/fixtures/audio/marks.mjs'
import { addTone, RATE, wav } from './make-sounds/tones.mjs'

/** The hum under the marks shows any gap. */
function record(marks) {
  const samples = new Float32Array((RATE * RECORDING_MS) / 1000)
  addTone(samples, { atMs: 0, lengthMs: RECORDING_MS, hertz: 200, volume: 0.1 })
  for (const mark of marks) addTone(samples, { ...mark, volume: 0.6 })
  return samples
}

const recording = record(marks)

const folder = 'tests/browser/fixtures/audio'
mkdirSync(folder, { recursive: true })
const encode = (samples, ...options) =>
  execFileSync('ffmpeg', ['-y', '-v', 'error', '-i', '-', ...options], { input: wav(samples) })

encode(recording, '-b:a', '64k', `${folder}/marks.mp3`)
encode(recording, '-c:a', 'aac', '-b:a', '64k', '-movflags', '+faststart', `${folder}/marks.m4a`)

// The same marks from the last to the first: another episode.
const backwards = marks.map((mark, i) => ({ ...mark, hertz: marks.at(-1 - i).hertz }))
encode(record(backwards), '-b:a', '64k', `${folder}/backwards.mp3`)

// A bit rate that changes half-way, and nothing in the file that tells how.
for (let i = 0; i < recording.length / 2; i++) recording[i] += 0.1 * (Math.random() - 0.5)
encode(recording, '-q:a', '7', '-write_xing', '0', `${folder}/marks-uneven.mp3`)
