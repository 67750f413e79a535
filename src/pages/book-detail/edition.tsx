import type { ReaderWorkEditionProfile } from '../../api/works/reader-work'
import type { PageProps } from '../../navigation/route'
import { VarnelBookDetailEditionText } from '../../text/groups/book-detail/book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import type { BookDetailController } from './book-detail-controller'
import styles from './edition.module.css'

/** Where the text was printed first and by which licence it stands here, for who wants to know. */
export function Edition({
  controller,
  profile,
}: PageProps<BookDetailController> & { readonly profile: ReaderWorkEditionProfile }) {
  const text = useText(VarnelBookDetailEditionText)
  const { isEditionOpen } = controller
  const facts = [
    [text.firstPublication, profile.firstPublication],
    [text.collectionTitle, profile.collectionTitle],
    [text.editionNote, profile.editionNote],
    [text.licenseNote, profile.licenseNote],
  ] as const
  return (
    <section class={styles.card} data-key="book-detail-edition-section">
      <VarnelPressable
        class={styles.head}
        pressedScale={0.99}
        onTap={() => {
          isEditionOpen.value = !isEditionOpen.value
        }}
        aria-expanded={isEditionOpen.value}
        aria-label={isEditionOpen.value ? text.collapseSemanticLabel : text.expandSemanticLabel}
        data-key="book-detail-edition-toggle"
      >
        <span class={styles.title}>{text.title}</span>
        <VarnelIcon
          name="chevronRight"
          size={20}
          color="var(--text-tertiary)"
          quarterTurns={isEditionOpen.value ? 3 : 1}
        />
      </VarnelPressable>
      {isEditionOpen.value && (
        <dl class={styles.facts}>
          {facts.map(
            ([label, value]) =>
              value && (
                <div key={label}>
                  <dt class={styles.label}>{label}</dt>
                  <dd class={styles.value} dir="auto">
                    {value}
                  </dd>
                </div>
              ),
          )}
        </dl>
      )}
    </section>
  )
}
