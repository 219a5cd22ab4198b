import { file } from './file'
import type { Sites } from './world'

const cover = (name: string) => file(`../../../assets/art/${name}.png`, 'image/png')

export const pictures: Sites = {
  'picture.example/orange.png': cover('cover_yurutto-96x96'),
  'picture.example/blue.png': cover('cover_kansaijin-104x104'),
  'picture.example/green.png': cover('cover_kansaiben-104x104'),
  'picture.example/pink.png': cover('cover_obachan-104x104'),
  'picture.example/wide.png': cover('thumb_tokyo-week-358x201'),
}
