import { rgbaToThumbHash } from 'thumbhash'
import { http } from '../http'
import type { ThumbHash } from './types'

/** The longest side of a picture that has a hash. */
const MAX_SIDE = 100

export const thumbHash: ThumbHash = {
  async of(url) {
    const picture = new Image()
    // Under the address at which it is shown, so that the browser loads it once.
    picture.src = http.mediaUrl(url)
    await picture.decode()
    const scale = Math.min(1, MAX_SIDE / Math.max(picture.naturalWidth, picture.naturalHeight))
    const width = Math.max(1, Math.round(picture.naturalWidth * scale))
    const height = Math.max(1, Math.round(picture.naturalHeight * scale))
    const canvas = document.createElement('canvas')
    canvas.width = width
    canvas.height = height
    const context = canvas.getContext('2d')
    if (!context) throw new Error('the browser draws no pictures')
    context.imageSmoothingQuality = 'high'
    context.drawImage(picture, 0, 0, width, height)
    return rgbaToThumbHash(width, height, context.getImageData(0, 0, width, height).data)
  },
}
