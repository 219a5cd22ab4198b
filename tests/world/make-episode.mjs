// Makes the podcast episode of the test world: a beep on each full second, each a little higher
// than the previous one, so that tests can recognise the position. Needs ffmpeg.
//   node tests/world/make-episode.mjs
import { execFileSync } from 'node:child_process'
import { fileURLToPath } from 'node:url'

const SECONDS = 64
const BEEP_SEC = 0.1
const target = fileURLToPath(new URL('files/episode.mp3', import.meta.url))

const sound = `if(lt(mod(t,1),${BEEP_SEC}),0.5*sin(2*PI*(500+20*floor(t))*t),0)`
execFileSync('ffmpeg', [
  ...['-y', '-v', 'error'],
  ...['-f', 'lavfi', '-i', `aevalsrc='${sound}':s=16000:d=${SECONDS}`],
  ...['-b:a', '24k', '-metadata', 'title=坂の町ラジオ', target],
])
