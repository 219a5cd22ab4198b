// Makes the sound that confirms a saved line, the audio player's calibration beep, and the
// recordings of the browser tests, which hold the same tones in different encodings. Needs ffmpeg.
//   node scripts/make-test-audio.mjs
import { execFileSync } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import { marks, RECORDING_MS } from '../tests/browser/fixtures/audio/marks.mjs'

const RATE = 44_100

/** @param {Float32Array} samples */
function wav(samples) {
  const header = Buffer.alloc(44)
  header.write('RIFF', 0)
  header.writeUInt32LE(36 + samples.length * 2, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(RATE, 24)
  header.writeUInt32LE(RATE * 2, 28)
  header.writeUInt16LE(2, 32)
  header.writeUInt16LE(16, 34)
  header.write('data', 36)
  header.writeUInt32LE(samples.length * 2, 40)
  return Buffer.concat([header, Buffer.from(Int16Array.from(samples, s => s * 32_767).buffer)])
}

/** Adds a tone whose edges are soft enough not to click. */
function addTone(samples, { atMs, lengthMs, hertz, volume }) {
  const first = Math.round((atMs * RATE) / 1000)
  const count = Math.round((lengthMs * RATE) / 1000)
  for (let i = 0; i < count && first + i < samples.length; i++) {
    const edge = Math.min(1, i / 44, (count - i) / 44)
    samples[first + i] += edge * volume * Math.sin((2 * Math.PI * hertz * i) / RATE)
  }
}

/** Adds a note that fades away like a struck bell. */
function addNote(samples, { atMs, hertz, volume }) {
  const first = Math.round((atMs * RATE) / 1000)
  for (let i = 0; first + i < samples.length; i++) {
    const fade = Math.min(1, i / 88) * Math.exp(-i / (RATE * 0.07))
    samples[first + i] += fade * volume * Math.sin((2 * Math.PI * hertz * i) / RATE)
  }
}

const saved = new Float32Array(RATE * 0.4)
addNote(saved, { atMs: 0, hertz: 880, volume: 0.3 })
addNote(saved, { atMs: 70, hertz: 1319, volume: 0.3 })
mkdirSync('assets/sounds', { recursive: true })
writeFileSync('assets/sounds/saved-cue.wav', wav(saved))

const beep = new Float32Array(RATE * 0.06)
addTone(beep, { atMs: 0, lengthMs: 60, hertz: 1000, volume: 0.8 })
writeFileSync('src/platform/audio/calibration-beep.wav', wav(beep))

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
