import { createContext } from 'preact'
import { useContext, useEffect, useState } from 'preact/hooks'
import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'
import { Failure } from '../../../platform/failure'
import { VarnelIcon } from '../../../ui/icons/varnel-icon'
import { type PictureSource, usePicture } from '../../../ui/images/use-picture'
import styles from './illustration-block.module.css'

export interface ReaderIllustrationBlockProps {
  readonly illustration: ReaderIllustration
  readonly height: number
  /** Shows all of the picture, or fills the box with it. */
  readonly fit: 'contain' | 'cover'
  readonly rounded?: boolean
}

/** A picture of the text, as wide as it is given room; an empty frame until it is there. */
export function ReaderIllustrationBlock({ illustration, height, fit, rounded }: ReaderIllustrationBlockProps) {
  const picture = usePicture(useIllustrationSource(illustration))
  return (
    <div
      class={rounded ? `${styles.frame} ${styles.rounded}` : styles.frame}
      style={{ height: `${height}px` }}
      role="img"
      aria-label={illustration.alt || undefined}
    >
      {picture.state !== 'shown' && (
        <span class={styles.placeholder}>
          <VarnelIcon name="image" size={32} color="var(--reader-text-secondary)" />
        </span>
      )}
      {picture.image && (
        <img {...picture.image} class={styles.picture} style={{ objectFit: fit }} decoding="async" alt="" />
      )}
    </div>
  )
}

/** Fetches a picture that has no address; none when it is unknown there. */
type ReaderIllustrationResolver = (illustration: ReaderIllustration) => Promise<Blob> | null

/** Around the pages of a book whose pictures come with it, such as one that the reader brought along. */
export const ReaderIllustrationScope = createContext<ReaderIllustrationResolver | null>(null)

/** None while the picture is on its way, and when it can't be had. */
function useIllustrationSource(illustration: ReaderIllustration): PictureSource | null {
  const { url, sha256 } = illustration
  const resolve = useContext(ReaderIllustrationScope)
  const [picture, setPicture] = useState<Blob | null>(null)
  useEffect(() => {
    const wanted = url === null ? resolve?.(illustration) : null
    if (!wanted) return
    let isWanted = true
    wanted.then(
      (blob) => isWanted && setPicture(blob),
      (error) => {
        // The page is as readable with an empty frame.
        if (!(error instanceof Failure)) throw error
      },
    )
    return () => {
      isWanted = false
      setPicture(null)
    }
  }, [url, sha256, resolve])
  return url ?? picture
}
