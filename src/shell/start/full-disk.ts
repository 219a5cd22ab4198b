import { useNotice } from '@/core/state/notice'
import { isDiskFull } from '@/downloads/download-error'
import { scriptErrors } from '@/platform/script-errors'

// While the disk is full, a phone's database throws, mostly where the user was saving something.
scriptErrors.settle(error => {
  const isFull = isDiskFull(error)
  if (isFull) useNotice.getState().show('手机空间不够，清出一些再试')
  return isFull
})
