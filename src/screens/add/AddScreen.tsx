import { useScene } from '@/core/state/frozen'
import { DemoAdd } from './DemoAdd'
import { LiveAdd } from './LiveAdd'

/** Adding a subscription. */
export const AddScreen = () => (useScene() ? <DemoAdd /> : <LiveAdd />)
