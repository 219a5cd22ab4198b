import type { LinkPreview } from '@/feeds/link/preview'

export type FailedPreview = Extract<LinkPreview, { kind: 'noFeed' | 'broken' }>

export type FailedView = {
  link: string
  title: string
  body: string
  /** Whether trying the same link again can help. */
  canRetry: boolean
}

const NO_FEED = {
  title: '这个网页没有找到订阅源',
  body: '试试网站首页，或者换一个链接',
}
const BROKEN = { title: '这个链接打不开', body: '检查一下地址，或者过一会儿再试' }

const XIAOYUZHOU = {
  xiaoyuzhou: {
    title: '这一档小宇宙节目订不了',
    body: '它没有公开的订阅地址，苹果目录里也没收录。换一档，或者把音频下载下来用本地文件听',
  },
  'xiaoyuzhou-blocked': {
    title: '这一档小宇宙节目连不上',
    body: '找到了它的订阅地址，但小宇宙不让第三方直接读。可以在小宇宙 App 里听，或者换一档',
  },
}

export function failedView(preview: FailedPreview): FailedView {
  const { link } = preview
  if (preview.kind === 'broken') return { link, ...BROKEN, canRetry: true }
  return { link, ...(preview.note ? XIAOYUZHOU[preview.note] : NO_FEED), canRetry: false }
}
