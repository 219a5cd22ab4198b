import { files } from '@/platform/files'
import { http } from '@/platform/http'
import type { OpenSource } from './deck'

export async function openSource(uri: string): Promise<OpenSource> {
  if (uri.startsWith('file:')) return files.openUrl(uri)
  return { url: http.mediaUrl(uri), release() {} }
}
