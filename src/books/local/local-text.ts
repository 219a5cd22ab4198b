export const LOCAL_TEXT = {
  title: '本地文件',
  importRow: '导入本地视频、音频',
  importMore: '导入文件',
  noSubs: '没有字幕',
  pickSubs: '选字幕',
  changeSubs: '换字幕…',
  cantTranscribe: '这个文件转写不了，配一个字幕文件',
  pickSubsFile: '选字幕文件',
  garbled: '字幕像是乱码，换个编码试试',
  encoding: '编码',
  auto: '自动',
  timing: '字幕时间',
  earlier: '提前 0.1 秒',
  later: '推后 0.1 秒',
  remove: '删除',
} as const

export function offsetLabel(offsetMs: number): string {
  if (offsetMs === 0) return '没动'
  const seconds = (Math.abs(offsetMs) / 1000).toFixed(1)
  return `${offsetMs < 0 ? '提前' : '推后'} ${seconds} 秒`
}
