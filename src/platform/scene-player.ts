import { appAddress } from './app-address'
import { Failure } from './failure'

class ScenePlayerFailure extends Failure {}

/** A silent film without controls, from the app's own files. It doesn't play yet. */
export function scenePlayer(path: string, { loops = false } = {}): HTMLVideoElement {
  const player = document.createElement('video')
  player.muted = true
  player.playsInline = true
  player.disableRemotePlayback = true
  player.loop = loops
  player.preload = 'auto'
  player.src = appAddress(path)
  player.load()
  return player
}

/**
 * Ends as soon as it can play to its end, or as the device will load the rest only while it plays, as phones do. Fails when
 * neither comes within some time, in milliseconds.
 */
export function whenPlayable(player: HTMLVideoElement, patience: number): Promise<void> {
  return new Promise((resolve, reject) => {
    if (player.readyState >= HTMLMediaElement.HAVE_ENOUGH_DATA) return resolve()
    const fail = () => reject(new ScenePlayerFailure(`${player.src} can’t be played`))
    for (const event of ['canplaythrough', 'suspend'] as const)
      player.addEventListener(event, () => resolve(), { once: true })
    player.addEventListener('error', fail, { once: true })
    setTimeout(fail, patience)
  })
}

/** Fails where the device refuses to play by itself, as some do to save power. */
export async function startPlaying(player: HTMLVideoElement): Promise<void> {
  try {
    await player.play()
  } catch (cause) {
    throw new ScenePlayerFailure(`${player.src} may not play`, { cause })
  }
}

/** Ends with the film, and at the latest a little after it should have ended: nobody waits for one that stalls. */
export function whenEnded(player: HTMLVideoElement): Promise<void> {
  return new Promise((resolve) => {
    if (player.ended || player.error) return resolve()
    const rest = Number.isFinite(player.duration) ? player.duration - player.currentTime : 0
    for (const event of ['ended', 'error'] as const) player.addEventListener(event, () => resolve(), { once: true })
    setTimeout(resolve, (rest + 1) * 1000)
  })
}

/** Gives back what the device holds for it. */
export function dropPlayer(player: HTMLVideoElement): void {
  player.pause()
  player.removeAttribute('src')
  player.load()
  player.remove()
}
