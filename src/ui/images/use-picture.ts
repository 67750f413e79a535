import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks'
import { VarnelImageCache } from '../../core/image-cache'
import { inSpareFrame } from '../../platform/spare-frames'
import { pictureAddress } from './picture-address'

/** A network address, a shipped picture ("asset:assets/..."), or the picture itself. */
export type PictureSource = string | Blob

/** `none` is a source without a picture: absent or blank. */
export type PictureState = 'none' | 'loading' | 'shown' | 'failed'

/**
 * Follows a picture on its way to the screen. The caller spreads `image` on an `<img>` as long as it is given, and shows
 * what it likes beside it by `state`.
 */
export function usePicture(source: PictureSource | null | undefined) {
  const picture = typeof source === 'string' ? source.trim() || null : (source ?? null)
  const element = useRef<HTMLImageElement>(null)
  const [outcome, setOutcome] = useState<{ of: PictureSource; state: 'shown' | 'failed' } | null>(null)
  /** Its blob is null while the device looks for one. */
  const [copy, setCopy] = useState<{ of: PictureSource; blob: Blob | null } | null>(null)

  const ownCopy = copy?.of === picture ? copy : null
  const blob = picture instanceof Blob ? picture : (ownCopy?.blob ?? null)
  const blobAddress = useMemo(() => blob && URL.createObjectURL(blob), [blob])
  useEffect(() => () => void (blobAddress && URL.revokeObjectURL(blobAddress)), [blobAddress])

  const address = blobAddress ?? (typeof picture === 'string' ? pictureAddress(picture) : null)
  const state: PictureState =
    picture === null ? 'none' : address === null ? 'failed' : outcome?.of === picture ? outcome.state : 'loading'
  const settle = (state: 'shown' | 'failed') => picture !== null && setOutcome({ of: picture, state })
  const isRemote = typeof picture === 'string' && /^https?:/.test(picture)

  const onLoad = () => {
    settle('shown')
    if (!isRemote || blob !== null) return
    // The copy is for another day, and many pictures come while the reader scrolls. It is this account's, whoever is next.
    const { manager } = VarnelImageCache
    inSpareFrame(() => void manager.keep(picture))
  }

  const onError = async () => {
    if (!isRemote || blob !== null) return settle('failed')
    setCopy({ of: picture, blob: null })
    const found = await VarnelImageCache.manager.find(picture)
    if (found) setCopy({ of: picture, blob: found })
    else settle('failed')
  }

  // What the browser still has at hand is there in the first frame, without its fallback flashing up before.
  useLayoutEffect(() => {
    if (element.current?.complete && element.current.naturalWidth > 0) settle('shown')
  }, [address])

  // An image that has failed shows the browser's sign for it.
  const isDrawn = state === 'shown' || (state === 'loading' && ownCopy?.blob !== null)
  const image = isDrawn ? { ref: element, src: address!, draggable: false, onLoad, onError } : null
  return { state, image }
}
