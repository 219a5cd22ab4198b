// Makes the sound files of the audio player: its calibration beep, and the recordings of the
// browser tests, which hold the same tones in different encodings. Needs ffmpeg.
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

const beep = new Float32Array(RATE * 0.06)
addTone(beep, { atMs: 0, lengthMs: 60, hertz: 1000, volume: 0.8 })
writeFileSync('src/platform/audio/calibration-beep.wav', wav(beep))

const recording = new Float32Array((RATE * RECORDING_MS) / 1000)
// The hum under the marks shows any gap.
addTone(recording, { atMs: 0, lengthMs: RECORDING_MS, hertz: 200, volume: 0.1 })
for (const mark of marks) addTone(recording, { ...mark, volume: 0.6 })

const folder = 'tests/browser/fixtures/audio'
mkdirSync(folder, { recursive: true })
const encode = (...options) =>
  execFileSync('ffmpeg', ['-y', '-v', 'error', '-i', '-', ...options], { input: wav(recording) })

encode('-b:a', '64k', `${folder}/marks.mp3`)
encode('-c:a', 'aac', '-b:a', '64k', '-movflags', '+faststart', `${folder}/marks.m4a`)

// A bit rate that changes half-way, and nothing in the file that tells how.
for (let i = 0; i < recording.length / 2; i++) recording[i] += 0.1 * (Math.random() - 0.5)
encode('-q:a', '7', '-write_xing', '0', `${folder}/marks-uneven.mp3`)
