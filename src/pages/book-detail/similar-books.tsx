/*
 * Draws the list of works to go on to from a book's page, fed by signals of the controller. The
 * works and the failure are read apart from each other, so a failed load shows its message and a
 * retry below whatever list is there. A tap opens the chosen work's page and hands over the title,
 * author and cover that are known already.
 */
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import type { PageProps } from '../../navigation/route'
import { backendMessageOr } from '../../net/backend-api-error'
import { VarnelClassificationText } from '../../text/groups/book-detail/classification-text'
import { VarnelHomeBookDetailText } from '../../text/groups/home/home-book-detail-text'
import { useText } from '../../text/use-text'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import type { BookDetailController } from './book-detail-controller'
import { Section } from './section'
import styles from './similar-books.module.css'

/** Where a reader who liked this work, or didn't, may go on. */
export function SimilarBooks({ controller }: PageProps<BookDetailController>) {
  const text = useText(VarnelClassificationText)
  const { loadFailed, retry } = useText(VarnelHomeBookDetailText)
  // Missing until a list has come, which differs from an empty list: with 0 works and no failure
  // the section still stands and says that there are none.
  const works = controller.similarBooks.value
  const failure = controller.similarFailure.value
  // Without a list and without a failure there is nothing to say yet, so the section stays away
  // instead of showing a title over an empty space.
  if (!controller.offersSimilarBooks.value || (!works && !failure)) return null
  return (
    <Section title={text.similar} data-key="book-detail-similar">
      {works?.map(({ workId, title, author, coverUrl, classification }) => (
        <VarnelPressable
          key={workId}
          class={styles.work}
          pressedScale={0.99}
          onTap={() => void BookDetailPresenter.openPage(workId, { title, author, coverUrl })}
          data-key={`similar-${workId}`}
        >
          <VarnelBookCover imageUrl={coverUrl} title={title} height={72} />
          <span class={styles.words}>
            <span class={styles.title}>{title}</span>
            <span class={styles.author}>{author}</span>
            {classification.length > 0 && (
              <span class={styles.tags}>
                {classification.map(({ key, label }) => (
                  <VarnelTag key={key} label={label} />
                ))}
              </span>
            )}
          </span>
        </VarnelPressable>
      ))}
      {works?.length === 0 && !failure && <VarnelPageState title={text.similarEmpty} compact />}
      {failure && (
        <VarnelPageState
          title={backendMessageOr(failure, loadFailed)}
          action={{ label: retry, onPress: () => void controller.loadSimilar(), 'data-key': 'similar-retry' }}
          compact
        />
      )}
    </Section>
  )
}
