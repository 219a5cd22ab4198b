import { downloadFailText } from '@/downloads/download-error'
import { splitFailCode } from './prep-status'

/** Messages for a missing transcript, by stored error code. */
export const FAIL_TEXT = {
  'signed-out': '登录后才能转写',
  off: '转写服务暂时关着，过一会儿再试',
  upstream: '转写服务这会儿忙，过一会儿再试',
  rate: '转得太频繁了，过一分钟再试',
  busy: '这一集正在别处转写，过几分钟再试',
  over: '这一集传上去的音频比它的时长多太多，转不下去了',
  'not-started': '转写没开始成，再试一次',
  'bad-audio': '这一集的音频格式转不了（只认 mp3、m4a）',
  'chunk-too-big': '这一段音频太大，转不了',
  'chunk-too-long': '这一段音频太长，转不了',
  'cant-split': '这一集不是 mp3，超过 20 分钟就切不开',
  'too-long': '这一集超过 6 小时，转不了',
  'no-duration': '读不出这一集多长，先放一下再转',
  http: '转写服务出错了，过一会儿再试',
  offline: '连不上转写服务，检查网络后再试',
  'audio-fetch': '连不上，检查网络',
  'audio-gone': downloadFailText('expired'),
  'audio-refused': downloadFailText('http'),
  'audio-too-big': downloadFailText('too-big'),
  'disk-full': downloadFailText('disk-full'),
  empty: '这一集没转出字来',
  'no-audio': '这一集没有音频',
  'wifi-only': '现在不在 Wi-Fi 上，连上再转',
  'no-model': '先在设置「转写」里安装本地模型',
  'unsupported-audio': '这一集的音频格式手机上转不了',
  'local-unsupported': '这种语言暂不支持本地转写',
  interrupted: '这集转了几次都没转完',
} as const

export type TranscribeFailure = keyof typeof FAIL_TEXT

export const isFailCode = (code: string | null): code is TranscribeFailure =>
  code !== null && Object.hasOwn(FAIL_TEXT, code)

export const FAILED = '转写失败'

export function failText(storedCode: string | null): string {
  const { code } = splitFailCode(storedCode)
  return isFailCode(code) ? FAIL_TEXT[code] : FAILED
}
