import { rgbaToThumbHash } from 'thumbhash'
import { http } from '../http'
import type { ThumbHash } from './types'

/** Longest side of a picture that can have a ThumbHash. */
const MAX_SIDE = 100

export const thumbHash: ThumbHash = {
  async of(url) {
    const picture = new Image()
    // Uses the URL under which the picture is also shown, so that the browser loads it once.
    picture.src = http.mediaUrl(url)
    await picture.decode()
    const scale = Math.min(1, MAX_SIDE / Math.max(picture.naturalWidth, picture.naturalHeight))
    const width = Math.max(1, Math.round(picture.naturalWidth * scale))
    const height = Math.max(1, Math.round(picture.naturalHeight * scale))
    const canvas = document.createElement('canvas')
    canvas.width = width
    canvas.height = height
    const context = canvas.getContext('2d')
    if (!context) throw new Error('the browser has no 2D canvas')
    context.imageSmoothingQuality = 'high'
    context.drawImage(picture, 0, 0, width, height)
    return rgbaToThumbHash(width, height, context.getImageData(0, 0, width, height).data)
  },
}
