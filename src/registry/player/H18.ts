import { appearanceCard } from '../appearance'
import { allCovered, table } from '../rows'
import { H21 } from './H21'

/** The look of the player. */
export const H18 = table(() => ({
  controls: [
    // The top of the player and the help for its line.
    ...allCovered(H21().controls.slice(0, 4)),
    ...appearanceCard({
      page: 'H21',
      top: 394,
      brightness: '读过的汉字亮度',
      zhAfter: '播完这句再出',
      zh: 2,
    }),
  ],
}))
