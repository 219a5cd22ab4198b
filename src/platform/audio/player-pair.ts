import type { FilePlayer, FilePlayerEvents, PlayableSource } from './file-player'

export type PlayerPairParts = {
  openFilePlayer(events: FilePlayerEvents): FilePlayer
  /** Opens one of the app's files or a remote one for playing. */
  openPlayable(uri: string): Promise<PlayableSource>
}

/**
 * Manages two players: the one that is heard, and a spare one on which another file is prepared.
 */
export function createPlayerPair(
  { openFilePlayer, openPlayable }: PlayerPairParts,
  events: FilePlayerEvents,
) {
  // Both live as long as the app: phones tie the now-playing controls, and browsers the permission
  // to play sound, to the player that had them first.
  let heard: FilePlayer | null = null
  let spare: FilePlayer | null = null
  const sources = new Map<FilePlayer, PlayableSource>()
  let rate = 1

  function make(): FilePlayer {
    const made = openFilePlayer({
      changed: events.changed,
      soughtOnCard(positionMs) {
        if (made === heard) events.soughtOnCard(positionMs)
      },
      pressedOnCard: events.pressedOnCard,
    })
    made.setRate(rate)
    return made
  }

  function unload(player: FilePlayer) {
    player.unload()
    sources.get(player)?.release()
    sources.delete(player)
  }

  return {
    isOpen: () => heard !== null,
    heard(): FilePlayer {
      heard ??= make()
      return heard
    },
    spare(): FilePlayer {
      spare ??= make()
      return spare
    },

    /** `checkIsWanted` throws once something else is to be loaded. */
    async load(
      player: FilePlayer,
      uri: string,
      checkIsWanted: () => void,
      playsAtOnce = () => false,
    ) {
      const source = await openPlayable(uri)
      try {
        checkIsWanted()
      } catch (error) {
        source.release()
        throw error
      }
      sources.get(player)?.release()
      sources.set(player, source)
      await player.load(source, playsAtOnce())
      checkIsWanted()
    },
    reload: (player: FilePlayer) => player.load(sources.get(player)!),
    unload,
    unloadSpare() {
      if (spare) unload(spare)
    },
    unloadAll() {
      for (const player of [heard, spare]) if (player) unload(player)
    },

    /** Makes the spare player the one that is heard. */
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
