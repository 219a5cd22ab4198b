// Makes the video of the test world. Its picture shows the number of the line being spoken. Each
// line lasts three seconds, and begins with a beep. Needs ffmpeg with its own font.
//   node tests/world/make-video.mjs
import { execFileSync } from 'node:child_process'
import { fileURLToPath } from 'node:url'

const SECONDS = 24
const LINE_SEC = 3
const target = fileURLToPath(new URL('files/walk.webm', import.meta.url))

const number = `%{eif\\:floor(t/${LINE_SEC})+1\\:d}`
const picture = [
  `color=c=0x2f5d50:s=320x180:r=10:d=${SECONDS}`,
  `drawtext=text='${number}':fontsize=110:fontcolor=white:x=(w-tw)/2:y=(h-th)/2`,
].join(',')
const sound = `if(lt(mod(t,${LINE_SEC}),0.1),0.3*sin(2*PI*(500+60*floor(t/${LINE_SEC}))*t),0)`
execFileSync('ffmpeg', [
  ...['-y', '-v', 'error'],
  ...[
    '-f',
    'lavfi',
    '-i',
    picture,
    '-f',
    'lavfi',
    '-i',
    `aevalsrc='${sound}':s=16000:d=${SECONDS}`,
  ],
  ...['-c:v', 'libvpx', '-b:v', '20k', '-g', '10', '-c:a', 'libopus', '-b:a', '12k', target],
])
