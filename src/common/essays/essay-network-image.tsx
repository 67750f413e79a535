import { useEffect, useState } from 'preact/hooks'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { presentAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { BackendApiError } from '../../net/backend-api-error'
import { betterMoment } from '../../platform/better-moment'
import { asFailure } from '../../platform/failure'
import { usePicture } from '../../ui/images/use-picture'
import styles from './essay-network-image.module.css'

/** Between two tries, in milliseconds. */
const longestPause = 60_000

interface EssayNetworkImageProps {
  readonly imageId: string
  readonly fit?: 'cover' | 'contain'
}

/** A picture of an essay. Not everybody may see it, so its bytes are asked for in the reader's name. */
export function EssayNetworkImage({ imageId, fit = 'cover' }: EssayNetworkImageProps) {
  const account = presentAccount()
  const [loaded, setLoaded] = useState<{ readonly of: string; readonly blob: Blob } | null>(null)
  const wanted = `${imageId} ${account}`
  useEffect(() => {
    let isWanted = true
    const bring = async (pause = 2000): Promise<void> => {
      try {
        const bytes = await find(readerEssayApi).imageBytes(imageId)
        if (isWanted) setLoaded({ of: wanted, blob: new Blob([new Uint8Array(bytes)]) })
      } catch (thrown) {
        const failure = asFailure(thrown)
        if (!isWanted || !(failure instanceof BackendApiError && failure.isServerAway)) return
        await betterMoment(pause)
        if (isWanted) await bring(Math.min(2 * pause, longestPause))
      }
    }
    void bring()
    return () => {
      isWanted = false
    }
  }, [wanted, imageId])
  const { image } = usePicture(loaded?.of === wanted ? loaded.blob : null)
  return (
    <span class={fit === 'cover' ? `${styles.frame} ${styles.filled}` : styles.frame}>
      {image && <img {...image} class={styles.image} style={{ 'object-fit': fit }} alt="" />}
    </span>
  )
}
