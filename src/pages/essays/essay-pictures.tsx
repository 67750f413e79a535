import { EssayNetworkImage } from '../../common/essays/essay-network-image'
import type { PageProps } from '../../navigation/route'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { usePicture } from '../../ui/images/use-picture'
import { type EssayComposeController, mostPictures } from './essay-compose-controller'
import styles from './essay-pictures.module.css'
import type { EssayPicture } from './essay-text'

/** The pictures of an essay that is being written, and a place for the next. */
export function EssayPictures({ controller }: PageProps<EssayComposeController>) {
  const text = useText(VarnelEssaysPageText)
  const pictures = controller.pictures.value
  const isFree = !controller.isPublishing.value
  return (
    <ul class={styles.pictures}>
      {pictures.map((picture, index) => (
        <li key={keyOf(picture)} class={styles.picture}>
          <Picture picture={picture} />
          {isFree && (
            <VarnelPressable
              class={styles.remove}
              roomy
              aria-label={`${text.removeImage} ${index + 1}`}
              onTap={() => controller.removePicture(picture)}
            >
              <VarnelIcon name="close" size={12} color="currentColor" />
            </VarnelPressable>
          )}
        </li>
      ))}
      {pictures.length < mostPictures && (
        <li>
          <VarnelPressable
            class={styles.picture}
            aria-label={text.addImageSemanticLabel}
            onTap={isFree ? () => void controller.addPictures() : undefined}
            data-key="essay-compose-add-image-tile"
          >
            <VarnelIcon name="plus" size={28} color="var(--text-tertiary)" />
          </VarnelPressable>
        </li>
      )}
    </ul>
  )
}

const keys = new WeakMap<EssayPicture, number>()
let lastKey = 0
const keyOf = (picture: EssayPicture): number => {
  if (!keys.has(picture)) keys.set(picture, ++lastKey)
  return keys.get(picture)!
}

function Picture({ picture }: { readonly picture: EssayPicture }) {
  const { image } = usePicture(picture.chosen)
  if (image) return <img {...image} alt="" />
  return picture.imageId && !picture.chosen ? <EssayNetworkImage imageId={picture.imageId} /> : null
}
