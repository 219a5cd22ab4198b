import type { Deck, DeckEvents, OpenSource } from './deck'

export type DeckParts = {
  openDeck(events: DeckEvents): Deck
  /** The address under which a deck plays a file of the app or a remote one. */
  openSource(uri: string): Promise<OpenSource>
}

/** The deck that is heard, and a spare one on which another file gets ready to take over. */
export function createDecks({ openDeck, openSource }: DeckParts, events: DeckEvents) {
  // Both live as long as the app: phones tie the system's card, and browsers the right to make
  // sound, to the player that had them first.
  let heard: Deck | null = null
  let spare: Deck | null = null
  const sources = new Map<Deck, OpenSource>()
  let rate = 1

  function make(): Deck {
    const made = openDeck({
      changed: events.changed,
      soughtOnCard(positionMs) {
        if (made === heard) events.soughtOnCard(positionMs)
      },
      pressedOnCard: events.pressedOnCard,
    })
    made.setRate(rate)
    return made
  }

  function unload(deck: Deck) {
    deck.unload()
    sources.get(deck)?.release()
    sources.delete(deck)
  }

  return {
    isOpen: () => heard !== null,
    heard(): Deck {
      heard ??= make()
      return heard
    },
    spare(): Deck {
      spare ??= make()
      return spare
    },

    /** `checkIsWanted` throws once something else is to be loaded. */
    async load(deck: Deck, uri: string, checkIsWanted: () => void, playsAtOnce = () => false) {
      const source = await openSource(uri)
      try {
        checkIsWanted()
      } catch (error) {
        source.release()
        throw error
      }
      sources.get(deck)?.release()
      sources.set(deck, source)
      await deck.load(source, playsAtOnce())
      checkIsWanted()
    },
    /** Loads the same once more. */
    reload: (deck: Deck) => deck.load(sources.get(deck)!),
    unload,
    unloadSpare() {
      if (spare) unload(spare)
    },
    unloadAll() {
      for (const deck of [heard, spare]) if (deck) unload(deck)
    },

    /** From now on the spare deck is heard. */
    swap() {
      const before = heard
      heard = spare
      spare = before
      heard?.setAudible(true)
      spare?.setAudible(false)
    },
    setRate(factor: number) {
      rate = factor
      heard?.setRate(factor)
      spare?.setRate(factor)
    },
  }
}
