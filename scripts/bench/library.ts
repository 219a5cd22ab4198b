import type { Page } from '@playwright/test'
import { openLab } from '../../tests/browser/open-lab'
import { fillLibrary } from './large-library'
import { median } from './median'
import type { BenchRow } from './types'

const ROUNDS = 7

type Figures = { save: number; read: number; live: number }

/**
 * Compares a library of 50 sources and 20,000 items with the same work in hand-written SQL, with
 * statements that are prepared once.
 */
export async function benchLibrary(page: Page): Promise<BenchRow[]> {
  await openLab(page, 'library')
  await fillLibrary(page)
  const rounds = await page.evaluate(measure, ROUNDS)
  const row = (name: string, figure: keyof Figures, maxRatio: number): BenchRow => ({
    name,
    ours: median(rounds.map(round => round.ours[figure])),
    bare: median(rounds.map(round => round.bare[figure])),
    maxRatio,
  })
  return [
    row('feed of 2,000 items saved, to bare SQL', 'save', 2),
    row('newest 200 items of a source, to bare SQL', 'read', 1.5),
    row('changes reach ten open screens, to bare SQL', 'live', 2),
  ]
}

/**
 * Runs in the page, so it can only use what is inside it. It has no named functions, because tsx
 * would wrap them in a helper that the page lacks.
 */
async function measure(rounds: number) {
  const { library } = globalThis
  const { connection, db } = library
  const now = 1_793_512_843_793
  const make = {
    key(source: number) {
      return `rss:https://feeds.example.com/shows/${source}`
    },
    feed(source: number, count: number) {
      return {
        kind: 'podcast' as const,
        title: `やさしい日本語 ${source}`,
        description: '毎日のニュースをゆっくり話します。',
        items: Array.from({ length: count }, (_, i) => ({
          guid: `${source}-${i}`,
          title: `第${i}回 やさしい日本語のニュース`,
          summary: 'きょうのニュースを、やさしい日本語でお伝えします。'.repeat(8),
          link: `https://shows.example.com/${source}/${i}`,
          publishedAt: now - i * 86_400_000 - source * 60_000,
          durationSec: 1234.5,
          audioUrl: `https://audio.example.com/${source}/${i}.mp3`,
          audioType: 'audio/mpeg',
          imageUrl: `https://audio.example.com/${source}.jpg`,
          episode: count - i,
          transcripts: [],
        })),
      }
    },
  }

  const columns = [
    ...['key', 'source_key', 'kind', 'title', 'summary', 'body', 'link', 'published_at'],
    ...['duration_sec', 'audio_url', 'audio_type', 'image_url', 'episode', 'transcript'],
    ...['article_text', 'read_at', 'position_sec', 'finished_at', 'members_only'],
  ]
  const renewed = columns.slice(3, 14).map(column => `${column} = excluded.${column}`)
  const insert = connection.prepare(
    `INSERT INTO items (${columns}) VALUES (${columns.map(() => '?')})
    ON CONFLICT (key) DO UPDATE SET ${renewed}`,
  )
  const newest = 'ORDER BY published_at DESC, key DESC'
  const ofSource = "WHERE key > ?1 AND key < ?1 || '$' AND source_key = ?1"
  const itemsOf = connection.prepare(`SELECT * FROM items ${ofSource} ${newest} LIMIT 200`)
  const subscribed = `source_key IN
    (SELECT key FROM sources WHERE key NOT IN (SELECT key FROM browsed_sources))`

  // What ten open screens subscribe to: each live query with its bare counterpart.
  const item = `${make.key(7)}#7-3`
  const screens = [
    {
      query: 'useFeedItems' as const,
      args: [],
      sql: `SELECT * FROM items WHERE rowid IN
        (SELECT rowid FROM items WHERE ${subscribed} ${newest} LIMIT 200) ${newest}`,
      params: [],
    },
    {
      query: 'useContinuing' as const,
      args: [],
      sql: `SELECT * FROM items WHERE key IN (SELECT item_key FROM progress) AND position_sec > 0
        AND finished_at IS NULL AND source_key IN (SELECT key FROM sources)
        ORDER BY read_at DESC, key DESC LIMIT 3`,
      params: [],
    },
    {
      query: 'useSourceStats' as const,
      args: [now],
      sql: `SELECT source_key, count(*), count(*) FILTER (WHERE read_at IS NULL
        AND (published_at IS NULL OR published_at > ?)), max(published_at)
        FROM items GROUP BY source_key`,
      params: [now - 30 * 86_400_000],
    },
    {
      query: 'useSubscribedSources' as const,
      args: [],
      sql: `SELECT * FROM sources WHERE key NOT IN (SELECT key FROM browsed_sources)
        ORDER BY added_at DESC`,
      params: [],
    },
    ...[7, 8, 9].map(source => ({
      query: 'useItemsOf' as const,
      args: [make.key(source)],
      sql: `SELECT * FROM items ${ofSource} ${newest} LIMIT 200`,
      params: [make.key(source)],
    })),
    {
      query: 'useItem' as const,
      args: [item],
      sql: 'SELECT * FROM items WHERE key = ?',
      params: [item],
    },
    {
      query: 'useProgress' as const,
      args: [item],
      sql: 'SELECT * FROM progress WHERE item_key = ?',
      params: [item],
    },
    {
      query: 'useRecentProgress' as const,
      args: [],
      sql: 'SELECT * FROM progress ORDER BY updated_at DESC, item_key DESC LIMIT 10',
      params: [],
    },
  ]
  const bareQueries = screens.map(({ sql, params }) => ({ query: connection.prepare(sql), params }))

  const sides = {
    async ours() {
      const feed = make.feed(50, 2_000)
      const start = performance.now()
      library.saveFeed(db, make.key(50), make.key(50), feed, {}, { now })
      const saved = performance.now()
      library.itemsOf(db, make.key(20))
      const end = performance.now()
      library.removeSource(db, make.key(50))

      // The first subscriber is notified first. The message arrives once everything is drawn.
      let notifiedAt = 0
      const { port1, port2 } = new MessageChannel()
      const drawn = new Promise<number>(resolve => {
        port1.onmessage = () => resolve(performance.now())
      })
      const stop = library.onTablesChange(['progress'], () => {
        notifiedAt = performance.now()
        port2.postMessage(null)
      })
      library.watch(screens.map(({ query, args }) => ({ query, args, results: [] })))
      await new Promise(resolve => setTimeout(resolve, 300))
      library.saveFeed(db, make.key(7), make.key(7), make.feed(7, 400), {}, { now })
      library.setProgress(db, item, { positionMs: performance.now(), durationSec: 1234.5 })
      const live = (await drawn) - notifiedAt
      stop()
      library.watch([])
      return { save: saved - start, read: end - saved, live }
    },
    async bare() {
      const rows = make
        .feed(50, 2_000)
        .items.map(one => [
          ...[`${make.key(50)}#${one.guid}`, make.key(50), 'episode', one.title, one.summary, null],
          ...[
            one.link,
            one.publishedAt,
            one.durationSec,
            one.audioUrl,
            one.audioType,
            one.imageUrl,
          ],
          ...[one.episode, null, null, null, 0, null, null],
        ])
      const start = performance.now()
      connection.transaction(() => {
        for (const row of rows) insert.run(row)
      })
      const saved = performance.now()
      itemsOf.all([make.key(20)])
      const end = performance.now()
      library.removeSource(db, make.key(50))

      const notifiedAt = performance.now()
      for (const { query, params } of bareQueries) query.all(params)
      return { save: saved - start, read: end - saved, live: performance.now() - notifiedAt }
    },
  }

  const figures: { ours: Figures; bare: Figures }[] = []
  for (let round = 0; round < rounds; round++) {
    figures.push({ ours: await sides.ours(), bare: await sides.bare() })
  }
  return figures
}
