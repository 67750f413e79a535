import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { usePicture } from '../../ui/images/use-picture'
import type { ChapterImages } from './chapter-images'
import styles from './chapter-pictures.module.css'

interface ChapterHeaderFieldProps {
  readonly images: ChapterImages
  readonly keyPrefix: string
  /** Left out where nothing may be changed. */
  readonly onPick?: () => void
  readonly onRemove?: () => void
}

/** The picture above a chapter. */
export function ChapterHeaderField({ images, keyPrefix, onPick, onRemove }: ChapterHeaderFieldProps) {
  const text = useText(VarnelPublishFlowPageText)
  if (!images.hasHeader.value) {
    return onPick ? (
      <div>
        <VarnelButton
          label={text.addCover}
          variant="bordered"
          leadingIcon="image"
          onPressed={onPick}
          data-key={`${keyPrefix}-pick`}
        />
      </div>
    ) : null
  }
  return (
    <div class={styles.headerField}>
      <HeaderPreview picture={images.headerPicture.value} keyPrefix={keyPrefix} />
      {(onPick || onRemove) && (
        <div class={styles.headerActions}>
          <VarnelButton
            label={text.replaceCover}
            variant="bordered"
            size="small"
            onPressed={onPick}
            data-key={`${keyPrefix}-pick`}
          />
          <VarnelButton
            label={text.removeCover}
            variant="bordered"
            size="small"
            onPressed={onRemove}
            data-key={`${keyPrefix}-remove`}
          />
        </div>
      )}
    </div>
  )
}

interface HeaderPreviewProps {
  readonly picture: Blob | string | null
  readonly keyPrefix: string
}

function HeaderPreview({ picture, keyPrefix }: HeaderPreviewProps) {
  const text = useText(VarnelPublishFlowPageText)
  const { state, image } = usePicture(picture)
  const isMissing = state === 'none' || state === 'failed'
  return (
    <div class={styles.header} data-key={`${keyPrefix}-preview`}>
      {image && <img {...image} alt={text.coverSemanticLabel} />}
      {isMissing && (
        <p class={styles.missing}>
          <VarnelIcon name="image" size={24} color="currentColor" />
          {text.headerPreviewUnavailable}
        </p>
      )}
    </div>
  )
}
