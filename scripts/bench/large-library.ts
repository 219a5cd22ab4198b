import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'

const SOURCES = 50

/**
 * Fills the library of a developer page with 20,000 items and their notes, and with the 176,000
 * lines of those that were listened to: about 107 MB.
 */
export async function fillLibrary(page: Page): Promise<void> {
  const lines = readFileSync('src/analysis/reviewed-lines/everyday.txt', 'utf8')
  await page.evaluate(fill, { sources: SOURCES, words: lines.split(/\s+/).filter(Boolean) })
}

/**
 * Runs in the page, so it can only use what is inside it. It has no named functions, because tsx
 * would wrap them in a helper that the page lacks.
 */
async function fill({ sources, words }: { sources: number; words: string[] }) {
  const { db, saveFeed, indexLines, setProgress } = globalThis.library
  const now = Date.now()
  // Random words repeat as little as real text, so they don't compress better.
  const random = {
    seed: 1,
    below(limit: number) {
      this.seed = (this.seed * 48_271) % 2_147_483_647
      return Math.floor((this.seed / 2_147_483_647) * limit)
    },
    text(length: number) {
      let text = ''
      while (text.length < length) text += words[this.below(words.length)]
      return text
    },
  }
  for (let source = 0; source < sources; source++) {
    const key = `rss:https://feeds.example.com/shows/${source}`
    const items = Array.from({ length: 400 }, (_, i) => ({
      guid: `${source}-${i}`,
      title: `第${400 - i}回 ${random.text(12)}`,
      summary: random.text(100),
      body: random.text(random.below(1500)),
      link: `https://shows.example.com/${source}/${i}`,
      publishedAt: now - i * 86_400_000 - source * 60_000,
      durationSec: 1234.5,
      audioUrl: `https://audio.example.com/${source}/${i}.mp3`,
      transcripts: [],
    }))
    const feed = {
      kind: 'podcast' as const,
      title: `やさしい日本語 ${source}`,
      description: random.text(100),
      items,
    }
    saveFeed(db, key, key, feed, {}, { now })
    for (let i = 0; i < 11; i++) {
      const item = `${key}#${source}-${i}`
      const lines = Array.from({ length: 320 }, (_, line) => ({
        ms: line * 3000,
        text: random.text(16),
        cats: '',
      }))
      indexLines(db, item, lines)
      setProgress(db, item, { positionMs: i * 120_000, durationSec: 1234.5 }, now - i * 3_600_000)
    }
    await lab.databases.saved()
  }
}
