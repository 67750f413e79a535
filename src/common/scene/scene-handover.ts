let playing: HTMLVideoElement | null = null
let left: HTMLVideoElement | null = null

/** Hands the evening behind the sign-in panel on to the first minutes of a new account, so that it plays without a break. */
export const SceneHandover = {
  /** Tells what plays now; null when it ends. */
  publish(player: HTMLVideoElement | null): void {
    playing = player
  },

  /** Leaves the player to whoever comes next, who also drops it. */
  leave(): void {
    left = playing
    playing = null
  },

  take(): HTMLVideoElement | null {
    const player = left
    left = null
    return player
  },

  /** Whether a player is still the business of the page that began it. */
  isOwn: (player: HTMLVideoElement): boolean => playing === player,
}
