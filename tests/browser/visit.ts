import { type FullConfig, request } from '@playwright/test'

/**
 * Opens the app once and saves its cookie, so that tests can use the host's relay before they open
 * a page themselves.
 */
export default async function visit({ projects: [project] }: FullConfig): Promise<void> {
  const { baseURL, storageState } = project!.use
  const visitor = await request.newContext({ baseURL })
  await visitor.get('/', { headers: { accept: 'text/html' } })
  await visitor.storageState({ path: String(storageState) })
  await visitor.dispose()
}
