import { developerLog } from '../../core/developer-log'
import { service } from '../../core/registry'
import { asFailure } from '../../platform/failure'
import { reducedMotion } from '../../platform/motion-preference'
import { dropPlayer, scenePlayer, whenPlayable } from '../../platform/scene-player'
import { windowSize } from '../../platform/screen'
import { loadTextAsset } from '../../platform/text-asset'
import { OnboardingTrack } from './onboarding-track'
import { filmPath, type SceneVariant, variantFor } from './scene-variant'

/** What the film needs before it can begin. Whoever takes it drops the player. */
export interface FilmAssets {
  readonly variant: SceneVariant
  readonly track: OnboardingTrack
  /** Sinks from the evening to the desk. */
  readonly sinking: HTMLVideoElement
}

/** A film that isn't there by then is left out, in milliseconds. */
const patience = 8000

/** Brings the film of the first minutes while somebody still fills in the form of a new account. */
export class OnboardingPreload {
  private pending: Promise<FilmAssets | null> | null = null

  start = (): void => {
    this.pending ??= load()
  }

  /** Null when there is no film: the device is too slow for it, or the reader wants less motion. */
  take = (): Promise<FilmAssets | null> => {
    const assets = this.pending ?? load()
    this.pending = null
    return assets
  }

  cancel = (): void => {
    void this.pending?.then((assets) => assets && dropPlayer(assets.sinking))
    this.pending = null
  }
}

export const onboardingPreload = service('OnboardingPreload', () => new OnboardingPreload())

async function load(): Promise<FilmAssets | null> {
  if (typeof document === 'undefined' || reducedMotion.peek()) return null
  const variant = variantFor(windowSize.width.peek(), windowSize.height.peek())
  const sinking = scenePlayer(filmPath(variant, 'dolly_a.mp4'))
  try {
    const [text] = await Promise.all([
      loadTextAsset(filmPath(variant, 'dolly_b.json')),
      whenPlayable(sinking, patience),
    ])
    return { variant, track: OnboardingTrack.parse(text), sinking }
  } catch (thrown) {
    dropPlayer(sinking)
    developerLog('OnboardingPreload', '推近视频不可用或超时，按平台回退', asFailure(thrown))
    return null
  }
}
