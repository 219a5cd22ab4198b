// Synthesises sounds as samples from -1 to 1.

export const RATE = 44_100

/** @param {Float32Array} samples */
export function wav(samples) {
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

/** Adds a tone with soft edges, so that it doesn't click. */
export function addTone(samples, { atMs, lengthMs, hertz, volume }) {
  const first = Math.round((atMs * RATE) / 1000)
  const count = Math.round((lengthMs * RATE) / 1000)
  for (let i = 0; i < count && first + i < samples.length; i++) {
    const edge = Math.min(1, i / 44, (count - i) / 44)
    samples[first + i] += edge * volume * Math.sin((2 * Math.PI * hertz * i) / RATE)
  }
}

/** Adds a note that fades like a struck bell. */
export function addNote(samples, { atMs, hertz, volume, fadeSec = 0.07 }) {
  const first = Math.round((atMs * RATE) / 1000)
  for (let i = 0; first + i < samples.length; i++) {
    const fade = Math.min(1, i / 88) * Math.exp(-i / (RATE * fadeSec))
    samples[first + i] += fade * volume * Math.sin((2 * Math.PI * hertz * i) / RATE)
  }
}
