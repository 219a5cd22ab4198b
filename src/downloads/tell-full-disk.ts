import { useNotice } from '@/core/state/notice'
import { isDiskFull } from './download-error'

/** Tells whoever was saving something, where a full disk is why that failed. */
export function tellFullDisk(error: unknown): boolean {
  const isFull = isDiskFull(error)
  if (isFull) useNotice.getState().show('手机空间不够，清出一些再试')
  return isFull
}
