import type { Restart } from './types'

export const restart: Restart = from => {
  if (from === 'home') location.replace('/')
  else location.reload()
}
