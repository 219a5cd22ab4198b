import { useEffect, useLayoutEffect, useState } from 'react'
import { Text } from 'react-native'
import { DATABASE_NAME } from '@/core/db/database-name'
import { dbAccessors } from '@/core/db/db-accessors'
import * as liveQueries from '@/core/db/live-queries'
import { onTablesChange, PageOnShow } from '@/core/db/live-tables'
import { db, runMigrations } from '@/core/db/open'
import { databases } from '@/platform/database'

const queries = { ...liveQueries }

/** A live query as a screen would follow it, with what it got at each draw. */
export type Watch = {
  query: keyof typeof queries
  args: unknown[]
  results: unknown[]
  /** The screen lies under another one. */
  hidden?: boolean
}

function Watcher({ watch }: { watch: Watch }) {
  const useQuery = queries[watch.query] as (...args: unknown[]) => unknown
  const result = useQuery(...watch.args)
  useLayoutEffect(() => {
    watch.results.push(result)
  })
  return null
}

async function openLibrary() {
  await databases.load(DATABASE_NAME)
  await runMigrations()
  return { ...dbAccessors, db, connection: databases.open(DATABASE_NAME), onTablesChange }
}

export type LibraryLabApi = Awaited<ReturnType<typeof openLibrary>> & {
  /** Takes the place of all that was watched before. */
  watch(watches: Watch[]): void
}

declare global {
  var library: LibraryLabApi
}

/** The user's library as the browser tests and the benchmark call it, by `page.evaluate`. */
export function LibraryLab() {
  const [watches, watch] = useState<Watch[]>([])
  useEffect(() => {
    openLibrary().then(library => {
      globalThis.library = { ...library, watch }
    })
  }, [])
  return (
    <>
      <Text>The library is at globalThis.library.</Text>
      {watches.map(one => (
        <PageOnShow key={JSON.stringify([one.query, one.args])} value={!one.hidden}>
          <Watcher watch={one} />
        </PageOnShow>
      ))}
    </>
  )
}
