// Makes the app's sound effects and the calibration beep: node scripts/make-sounds.mjs
import { mkdirSync, writeFileSync } from 'node:fs'
import { addNote, addTone, RATE, wav } from './make-sounds/tones.mjs'

/** @param {string} path @param {number} lengthMs @param {(samples: Float32Array) => void} draw */
function make(path, lengthMs, draw) {
  const samples = new Float32Array((RATE * lengthMs) / 1000)
  draw(samples)
  writeFileSync(path, wav(samples))
}

mkdirSync('assets/sounds', { recursive: true })

// Saving a line.
make('assets/sounds/saved-cue.wav', 400, samples => {
  addNote(samples, { atMs: 0, hertz: 880, volume: 0.3 })
  addNote(samples, { atMs: 70, hertz: 1319, volume: 0.3 })
})

// Typing: a correct key, a wrong one, and a finished line.
make('assets/sounds/typing-key.wav', 30, samples => {
  addNote(samples, { atMs: 0, hertz: 1900, volume: 0.14, fadeSec: 0.004 })
  addNote(samples, { atMs: 0, hertz: 420, volume: 0.22, fadeSec: 0.007 })
})
make('assets/sounds/typing-error.wav', 150, samples => {
  addNote(samples, { atMs: 0, hertz: 196, volume: 0.26, fadeSec: 0.04 })
  addNote(samples, { atMs: 0, hertz: 208, volume: 0.22, fadeSec: 0.04 })
})
make('assets/sounds/typing-pass.wav', 500, samples => {
  addNote(samples, { atMs: 0, hertz: 784, volume: 0.22 })
  addNote(samples, { atMs: 80, hertz: 988, volume: 0.22 })
  addNote(samples, { atMs: 160, hertz: 1175, volume: 0.26, fadeSec: 0.1 })
})

make('src/platform/audio/calibration-beep.wav', 60, samples =>
  addTone(samples, { atMs: 0, lengthMs: 60, hertz: 1000, volume: 0.8 }),
)
