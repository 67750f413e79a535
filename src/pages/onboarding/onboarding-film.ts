import { signal } from '@preact/signals'
import { type FilmAssets, onboardingPreload } from '../../common/scene/film-preload'
import { fileCode, filmPath } from '../../common/scene/scene-variant'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import { asFailure } from '../../platform/failure'
import { dropPlayer, scenePlayer, startPlaying, whenEnded, whenPlayable } from '../../platform/scene-player'

/** From the evening to the desk, at the desk, and into the phone. */
type FilmStage = 'sinking' | 'resting' | 'diving'

/** How long a reader looks at the evening before they are let on without the film, in milliseconds. */
const patience = 3000
/** The same for the way into the phone, whose screen is dark by then. */
const divePatience = 2000

/** The film that carries a new reader to the phone on the desk. Whatever it lacks is left out, and nobody waits for it. */
export class OnboardingFilm {
  private dive: Promise<HTMLVideoElement | null> = Promise.resolve(null)
  readonly stage = signal<FilmStage>('sinking')
  readonly diving = signal<HTMLVideoElement | null>(null)

  private constructor(readonly assets: FilmAssets) {}

  /** Already on its way to the desk; null when it can't be shown. */
  static async start(): Promise<OnboardingFilm | null> {
    const loading = find(onboardingPreload).take()
    const late = new Promise<null>((resolve) => setTimeout(resolve, patience, null))
    const assets = await Promise.race([loading, late])
    try {
      if (assets) await startPlaying(assets.sinking)
      else void loading.then((assets) => assets && dropPlayer(assets.sinking))
      return assets && new OnboardingFilm(assets)
    } catch (thrown) {
      developerLog('OnboardingController', 'The film may not play', asFailure(thrown))
      if (assets) dropPlayer(assets.sinking)
      return null
    }
  }

  async rest(): Promise<void> {
    await whenEnded(this.assets.sinking)
    this.stage.value = 'resting'
  }

  /** Fetches the way into the phone, past pages in the chosen language. */
  prepareDive(code: string): void {
    const player = scenePlayer(filmPath(this.assets.variant, `dolly_b_${fileCode(code)}.mp4`))
    this.dive = whenPlayable(player, divePatience).then(
      () => player,
      (thrown) => {
        developerLog('OnboardingController', 'B 段视频不可用或超时，回退缩放过渡或直接进兴趣页', asFailure(thrown))
        dropPlayer(player)
        return null
      },
    )
  }

  async intoPhone(): Promise<void> {
    const player = await this.dive
    if (!player) return
    this.diving.value = player
    try {
      await startPlaying(player)
      this.stage.value = 'diving'
      await whenEnded(player)
    } catch (thrown) {
      developerLog('OnboardingController', 'The film may not play', asFailure(thrown))
    }
  }

  drop(): void {
    dropPlayer(this.assets.sinking)
    void this.dive.then((player) => player && dropPlayer(player))
  }
}
