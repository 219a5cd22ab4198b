import { appearanceCard } from '../appearance'
import { allCovered, table } from '../rows'
import { H53 } from './H53'

/** The appearance card over an article. */
export const H18b = table(() => ({
  controls: [
    ...allCovered(H53().controls.slice(0, 4)),
    ...appearanceCard({
      page: 'H53',
      top: 370,
      brightness: '汉字亮度',
      zhAfterLabel: '读完再出',
      selectedZhIndex: 3,
    }),
  ],
}))
