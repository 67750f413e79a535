import type { SceneVariant } from './scene-variant'

/** The evening that plays behind the sign-in panel. */
export interface PlayingScene {
  readonly player: HTMLVideoElement
  readonly variant: SceneVariant
}

let playing: PlayingScene | null = null
let left: PlayingScene | null = null

/** Hands the evening on to the first minutes of a new account, so that it plays without a break. */
export const SceneHandover = {
  /** Tells what plays now; null when it ends. */
  publish(scene: PlayingScene | null): void {
    playing = scene
  },

  /** Leaves the player to whoever comes next, who also drops it. */
  leave(): void {
    left = playing
    playing = null
  },

  take(): PlayingScene | null {
    const scene = left
    left = null
    return scene
  },

  /** Whether a player is still the business of the page that began it. */
  isOwn: (player: HTMLVideoElement): boolean => playing?.player === player,
}
