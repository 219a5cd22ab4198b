// npm run demo: the app for who has no internet, or just wants to look.
import { run } from '../../../services/run'
import { readSettings } from '../../../services/settings'
import { startInWorld } from '../host'
import { demo, noInternet } from './demo'

/** Browsers keep what is studied for each port apart, so it stays out of the app of `npm start`. */
const PORT = '8081'

console.log('Any mail address will do to sign in: the code appears here. The shows are Japanese.')
await run(() => {
  const settings = readSettings({ PORT, ...process.env })
  return startInWorld(
    { ...settings, dataFolder: 'data-demo', accounts: null, mail: null },
    { corners: demo, resolve: noInternet },
  )
})
