import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import type { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { usePicture } from '../../ui/images/use-picture'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import styles from './chapter-pictures.module.css'
import { InlineError } from './inline-error'

interface ChapterIllustrationStripProps {
  readonly digests: readonly string[]
  /** Null for one that this device doesn't have. */
  readonly pictureOf: (digest: string) => Blob | null
  readonly keyPrefix: string
  readonly isUploading: boolean
  readonly error: VarnelInlineError | null
  /** Left out where there may be no more. */
  readonly onAdd?: () => void
  readonly onRemove?: (digest: string) => void
}

/** The pictures in the text of a chapter. */
export function ChapterIllustrationStrip(props: ChapterIllustrationStripProps) {
  const text = useText(VarnelPublishFlowPageText)
  const { digests, pictureOf, keyPrefix, isUploading, error, onAdd, onRemove } = props
  return (
    <div>
      <ul class={styles.strip}>
        {digests.map((digest) => (
          <li key={digest} class={styles.tile} data-key={`${keyPrefix}-${digest}`}>
            <Illustration picture={pictureOf(digest)} />
            {onRemove && !isUploading && (
              <VarnelPressable
                class={styles.remove}
                roomy
                aria-label={text.removeIllustration}
                onTap={() => onRemove(digest)}
              >
                <VarnelIcon name="close" size={12} color="currentColor" />
              </VarnelPressable>
            )}
          </li>
        ))}
        {isUploading && (
          <li
            class={styles.tile}
            role="status"
            aria-label={text.illustrationUploading}
            data-key={`${keyPrefix}-uploading`}
          >
            <VarnelSpinner size={20} />
          </li>
        )}
        {!isUploading && onAdd && (
          <li>
            <VarnelPressable
              class={styles.tile}
              aria-label={text.addIllustration}
              onTap={onAdd}
              data-key={`${keyPrefix}-add`}
            >
              <VarnelIcon name="plus" size={20} color="var(--text-secondary)" />
            </VarnelPressable>
          </li>
        )}
      </ul>
      <InlineError error={error} data-key={`${keyPrefix}-error`} />
    </div>
  )
}

function Illustration({ picture }: { readonly picture: Blob | null }) {
  const text = useText(VarnelPublishFlowPageText)
  const { image } = usePicture(picture)
  if (image) return <img {...image} alt={text.illustrationSemanticLabel} />
  return (
    <span role="img" aria-label={text.illustrationUnavailable}>
      <VarnelIcon name="image" size={20} color="var(--text-tertiary)" />
    </span>
  )
}
