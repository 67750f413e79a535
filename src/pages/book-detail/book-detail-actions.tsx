import { BookshelfHeart } from '../../common/works/bookshelf-heart'
import type { PageProps } from '../../navigation/route'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import styles from './book-detail-actions.module.css'
import type { BookDetailController } from './book-detail-controller'

/** Read, save and share. */
export function BookDetailActions({ controller }: PageProps<BookDetailController>) {
  const text = useText(VarnelHomeBookDetailText)
  const isSaved = controller.isInBookshelf.value
  return (
    <div class={styles.actions}>
      <VarnelButton
        label={text.readAction}
        size="large"
        multiline={false}
        leadingIcon="library"
        onPressed={controller.openReader}
        data-key="book-detail-read"
      />
      <VarnelButton
        label={isSaved ? text.inShelfAction : text.addToShelfAction}
        aria-pressed={isSaved}
        variant="bordered"
        size="large"
        multiline={false}
        leading={<BookshelfHeart active={isSaved} size={18} color={isSaved ? 'var(--accent)' : 'currentColor'} />}
        onPressed={controller.toggleBookshelf}
        data-key="book-detail-shelf"
      />
      <VarnelButton
        semanticLabel={text.shareAction}
        variant="bordered"
        size="large"
        expand={false}
        leadingIcon="share"
        onPressed={controller.work.value ? controller.share : undefined}
        data-key="book-detail-share"
      />
    </div>
  )
}
