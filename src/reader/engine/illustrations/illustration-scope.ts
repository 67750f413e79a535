import { createContext } from 'preact'
import { useContext, useEffect, useState } from 'preact/hooks'
import type { ReaderIllustration } from '../../../api/reader/chapter/illustration'
import { Failure } from '../../../platform/failure'
import type { PictureSource } from '../../../ui/images/use-picture'

/** Fetches a picture that has no address; none when it is unknown there. */
export type ReaderIllustrationResolver = (illustration: ReaderIllustration) => Promise<Blob> | null

/** Around the pages of a book whose pictures come with it, such as one that the reader brought along. */
export const ReaderIllustrationScope = createContext<ReaderIllustrationResolver | null>(null)

/** None while the picture is on its way, and when it can't be had. */
export function useIllustrationSource(illustration: ReaderIllustration): PictureSource | null {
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
