import { startHost } from './host'
import { webBuild } from './web-build'

const port = Number(process.env.PORT ?? 8080)
const host = await startHost({
  port,
  address: '127.0.0.1',
  routes: [webBuild(process.env.TAVOLIN_WEB ?? 'dist/web')],
})
console.log(`http://localhost:${host.port}`)
