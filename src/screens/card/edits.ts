import { useMemo } from 'react'
import { putCardEdit } from '@/core/db/accessors/card-edits'
import { useCardEditRows } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { isRecord } from '@/core/is-record'
import { createUserStore } from '@/core/state/create-store'
import { useNotice } from '@/core/state/notice'
import type { CardBlock } from './card-blocks'

/** The user's changes to a card, as typed. */
export type CardEdit = {
  text: string
  zh: string
  note: string
  /** The words of `text`. Missing until it is analysed. */
  blocks?: readonly CardBlock[]
}

export const DRAFT_ORIGINS = ['proverb', 'own', 'work'] as const
export type DraftOrigin = (typeof DRAFT_ORIGINS)[number]

/** The card that the user has written from scratch. There is only one. */
export type CardDraft = CardEdit & { origin: DraftOrigin }

export const DRAFT_KEY = 'card-draft'
export const CARD_MAX = 80

type CardEdits = { edits: Readonly<Record<string, CardEdit>>; draft: CardDraft | null }

/** Edits saved since the app started. */
const useCardEdits = createUserStore<CardEdits>('card.edits', () => ({
  edits: {},
  draft: null,
}))

/** Returns the saved edits by card, and the written card. */
export function useStoredEdits(): CardEdits {
  const rows = useCardEditRows()
  const { edits, draft } = useCardEdits()
  return useMemo(() => {
    const stored = readCardRows(rows)
    return { edits: { ...stored.edits, ...edits }, draft: draft ?? stored.draft }
  }, [rows, edits, draft])
}

export function readCardRows(rows: readonly { key: string; data: object }[]): CardEdits {
  const edits: Record<string, CardEdit> = {}
  let draft: CardDraft | null = null
  for (const { key, data } of rows) {
    const edit = readEdit(data)
    if (!edit) continue
    if (key === DRAFT_KEY) draft = readDraft(edit, data)
    else edits[key] = edit
  }
  return { edits, draft }
}

const textOr = (value: unknown): string => (typeof value === 'string' ? value : '')

function readEdit(data: object): CardEdit | null {
  const { text, zh, note, blocks } = data as Record<string, unknown>
  if (typeof text !== 'string') return null
  const hasBlocks = Array.isArray(blocks) && blocks.every(isBlock)
  return { text, zh: textOr(zh), note: textOr(note), ...(hasBlocks && { blocks }) }
}

const isBlock = (value: unknown): value is CardBlock =>
  isRecord(value) &&
  typeof value.top === 'string' &&
  (value.bottom === null || typeof value.bottom === 'string')

function readDraft(edit: CardEdit, data: object): CardDraft | null {
  const { origin: stored } = data as Record<string, unknown>
  const origin = DRAFT_ORIGINS.find(known => known === stored)
  return origin ? { ...edit, origin } : null
}

export function saveCardEdit(key: string, edit: CardEdit): void {
  useCardEdits.setState(({ edits }) => ({ edits: { ...edits, [key]: edit } }))
  store(key, edit)
}

export function saveCardDraft(draft: CardDraft): void {
  useCardEdits.setState({ draft })
  store(DRAFT_KEY, draft)
}

function store(key: string, record: CardEdit): void {
  try {
    putCardEdit(db, key, record)
  } catch (error) {
    console.warn('[Tavolin] 卡片没写进本机库：', error)
    useNotice.getState().show('卡片没存到本机，关掉应用就没有了')
  }
}

/** Returns the length in characters (code points), not UTF-16 units. */
export const lengthOf = (text: string): number => [...text].length

export const counterText = (text: string): string => `${lengthOf(text)} / ${CARD_MAX}`

/** Returns the text after a paste, which replaces the current one. */
export const pasted = (copied: string, current: string): string =>
  copied ? [...copied].slice(0, CARD_MAX).join('') : current

type CardInput = Pick<CardEdit, 'text' | 'zh'> & { isLineCard: boolean }

/** Whether the card can be saved. Only the card of a line can do without Chinese. */
export const cardReady = ({ text, zh, isLineCard }: CardInput): boolean =>
  text.trim() !== '' && (isLineCard || zh.trim() !== '')
