import { useEffect, useLayoutEffect, useState } from 'react'
import { Text } from 'react-native'
import { DATABASE_NAME } from '@/core/db/database-name'
import { dbAccessors } from '@/core/db/db-accessors'
import * as liveQueries from '@/core/db/live-queries'
import { onTablesChange, PageVisible } from '@/core/db/live-tables'
import { db, runMigrations } from '@/core/db/open'
import { databases } from '@/platform/database'

const queries = { ...liveQueries }

/** A live query and the result of each render. */
export type Watch = {
  query: keyof typeof queries
  args: unknown[]
  results: unknown[]
  /** The component is on a page that another one covers. */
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
  /** Replaces all earlier watches. */
  watch(watches: Watch[]): void
}

declare global {
  var library: LibraryLabApi
}

/** Exposes the user's library to browser tests and the benchmark, through `page.evaluate`. */
export function LibraryLab() {
  const [isOpen, setOpen] = useState(false)
  const [watches, watch] = useState<Watch[]>([])
  useEffect(() => {
    openLibrary().then(library => {
      globalThis.library = { ...library, watch }
      setOpen(true)
    })
  }, [])
  if (!isOpen) return null
  return (
    <>
      <Text testID="lab-ready">The library is at globalThis.library.</Text>
      {watches.map(one => (
        <PageVisible key={JSON.stringify([one.query, one.args])} value={!one.hidden}>
          <Watcher watch={one} />
        </PageVisible>
      ))}
    </>
  )
}
