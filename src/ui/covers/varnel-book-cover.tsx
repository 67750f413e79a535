import { pictureAddress } from '../images/picture-address'
import { usePicture } from '../images/use-picture'
import { fitWords } from '../type/fit-words'
import styles from './varnel-book-cover.module.css'

export interface VarnelBookCoverProps {
  imageUrl?: string | null
  /** A picture that is no address, such as the cover of an imported book. It goes before `imageUrl`. */
  image?: Blob | null
  /** Printed on the jacket where there is no picture. */
  title?: string | null
  /** The cover is the largest of its shape that fits both. */
  width?: number
  height?: number
}

/** A book seen from the front: the cover on its board, with spine, edges and shadow. */
export function VarnelBookCover({ imageUrl, image, title, width, height }: VarnelBookCoverProps) {
  const picture = usePicture(image ?? imageUrl)
  const hasJacket = picture.state === 'none' || picture.state === 'failed'
  const coverWidth = coverWidthWithin(width, height)
  return (
    <span class={styles.cover} style={{ '--cover-width': `${coverWidth}px` }} aria-hidden="true">
      {picture.image && <img {...picture.image} class={styles.picture} alt="" />}
      {hasJacket && <Jacket title={title?.trim() ?? ''} width={coverWidth} />}
    </span>
  )
}

function Jacket({ title, width }: { title: string; width: number }) {
  if (title === '')
    return <img class={styles.picture} src={pictureAddress('asset:assets/svgs/example_book.svg')!} alt="" />
  // Margins and letters of small covers shrink with them.
  const { text, share } = fitWords(title, (Math.max(width, 84) - 16) / 12)
  return (
    <span class={styles.jacket}>
      <span class={styles.title} style={{ '--fit': share }} dir="auto">
        {text}
      </span>
    </span>
  )
}

/** Width to height of every cover. */
const coverAspect = 5 / 7

/** The width of the largest cover within the given bounds; 62 without any. */
export function coverWidthWithin(width?: number, height?: number): number {
  if (width === undefined && height === undefined) return 62
  return Math.min(width ?? Number.POSITIVE_INFINITY, (height ?? Number.POSITIVE_INFINITY) * coverAspect)
}
