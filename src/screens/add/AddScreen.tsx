import { useScene } from '@/core/state/frozen'
import { LiveAdd } from './LiveAdd'

/** Only developers see the designed page. */
const { DemoAdd }: Partial<typeof import('./demo/DemoAdd')> =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('./demo/DemoAdd') : {}

/** Adding a subscription. */
export const AddScreen = () => (useScene() && DemoAdd ? <DemoAdd /> : <LiveAdd />)
