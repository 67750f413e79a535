/*
 * Lays the film, the desk and the phone over one another according to the stage. Everything is
 * placed in pixels of the film, and a single scale then makes it cover the window. While diving
 * there is just the film; afterwards the desk and its printed book lie below the sinking, and the
 * phone can be used once the film rests.
 */
import { useLayoutEffect } from 'preact/hooks'
import { Mounted } from '../../common/scene/mounted'
import { filmPath } from '../../common/scene/scene-variant'
import { appAddress } from '../../platform/app-address'
import { screenInsets, windowSize } from '../../platform/screen'
import { DeskBook } from './desk-book'
import styles from './film-view.module.css'
import { coverScale, restingOffset } from './framing'
import type { OnboardingFilm } from './onboarding-film'
import { type OnboardingPhone, screenUnits } from './onboarding-phone'
import { PhoneScreen } from './phone-screen'

interface FilmViewProps {
  readonly film: OnboardingFilm
  readonly phone: OnboardingPhone
  readonly onConfirm: (() => void) | undefined
}

/** The film over the whole screen, drawn in its own pixels; on the desk lie the phone's screen and the printed pages. */
export function FilmView({ film, phone, onConfirm }: FilmViewProps) {
  const { track, sinking, variant } = film.assets
  const stage = film.stage.value
  const view = { width: windowSize.width.value, height: windowSize.height.value }
  const scale = coverScale(track, view)
  const resting = restingOffset(track, view, screenInsets.value)
  const face = track.bounds('screen')
  // If the track has no bounds for the screen, the phone counts as wide as the window.
  const faceWidth = face ? (face.right - face.left) * scale : view.width
  // Hands the width to the phone after rendering but before the browser paints.
  useLayoutEffect(() => {
    phone.shownWidth = faceWidth
  }, [phone, faceWidth])
  // Rounded up to twentieths and kept between 0.5 and 3, since `DeskBook` draws its pages again
  // for every new scale. A scale of 0.51 at a pixel ratio of 2 gives 1.02, which becomes 1.05.
  const printScale = Math.min(3, Math.max(0.5, Math.ceil(scale * devicePixelRatio * 20) / 20))
  // `focus` is the share of the overflowing width that is cut off at the left: 1200 in a window of
  // 400 at 0.5 starts at 400.
  const start = { x: (track.width * scale - view.width) * variant.focus, y: 0 }
  const style = {
    width: `${track.width}px`,
    height: `${track.height}px`,
    scale,
    '--start': `${-start.x}px ${-start.y}px`,
    '--rest': `${-resting.x}px ${-resting.y}px`,
    '--time': `${sinking.duration || 1}s`,
  }
  // Null or empty when the phone can't be placed; then it isn't drawn.
  const surface = track.ontoScreen(screenUnits.width, screenUnits.height)
  return (
    <div class={styles.film} style={style} data-key="onboarding-film">
      {film.diving.value && <Mounted class={styles.layer} element={film.diving.value} />}
      {stage !== 'diving' && (
        <>
          <img class={styles.layer} src={appAddress(filmPath(variant, 'desk.jpg'))} alt="" />
          <DeskBook track={track} code={phone.chosen.code} scale={printScale} />
        </>
      )}
      <Mounted class={`${styles.layer} ${stage === 'sinking' ? '' : styles.over}`} element={sinking} />
      {stage === 'resting' && surface && (
        <div class={styles.surface} style={{ transform: surface }}>
          <PhoneScreen phone={phone} onConfirm={onConfirm} />
        </div>
      )}
    </div>
  )
}
