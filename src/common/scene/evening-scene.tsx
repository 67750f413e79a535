import { appAddress } from '../../platform/app-address'
import { windowSize } from '../../platform/screen'
import styles from './evening-scene.module.css'
import { Mounted } from './mounted'
import { eveningPath, variantFor } from './scene-variant'

/** Hills under the moon, by day as well: a picture, and over it the same filmed, once it plays. */
export function EveningScene({ film }: { readonly film: HTMLVideoElement | null }) {
  const variant = variantFor(windowSize.width.value, windowSize.height.value)
  const style = { '--focus': `${variant.focus * 100}%` }
  return (
    <div aria-hidden="true" class={styles.scene} style={style}>
      <img class={styles.layer} src={appAddress(eveningPath(variant, 'jpg'))} alt="" />
      {film && <Mounted class={styles.film} element={film} />}
    </div>
  )
}
