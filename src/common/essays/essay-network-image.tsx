import { useEffect, useState } from 'preact/hooks'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { presentAccount } from '../../core/present-account'
import { find } from '../../core/registry'
import { ignoreFailure } from '../../platform/failure'
import { usePicture } from '../../ui/images/use-picture'
import styles from './essay-network-image.module.css'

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
    const show = (bytes: Uint8Array) => {
      if (isWanted) setLoaded({ of: wanted, blob: new Blob([new Uint8Array(bytes)]) })
    }
    void find(readerEssayApi).imageBytes(imageId).then(show, ignoreFailure)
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
