// npm run demo: the app with example shows, for a first look or without internet.
import { run } from '../../../services/run'
import { readSettings } from '../../../services/settings'
import { startInWorld } from '../host'
import { demo, noInternet } from './demo'

/** Browsers store data per port, so the demo's data stays apart from that of `npm start`. */
const PORT = '8081'

console.log('Sign in with any email address: the code appears here. The shows are in Japanese.')
await run(() => {
  const settings = readSettings({ PORT, ...process.env })
  return startInWorld(
    { ...settings, dataFolder: 'data-demo', accounts: null, mail: null },
    { sites: demo, resolve: noInternet },
  )
})
