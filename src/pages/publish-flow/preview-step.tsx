import { ChapterIllustrations } from '../../core/chapter-illustrations'
import type { PageProps } from '../../navigation/route'
import { useChapterOrdinal } from '../../reader/engine/typography/chapter-ordinal'
import { splitChapterTitle } from '../../text/chapter-title'
import { VarnelPublishFlowPageText } from '../../text/groups/publish-flow/publish-flow-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { type PictureSource, usePicture } from '../../ui/images/use-picture'
import { VarnelMarkdown } from '../../ui/markdown/varnel-markdown'
import { VarnelSheet } from '../../ui/sheets/varnel-sheet'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import styles from './preview-step.module.css'
import type { PublishFlowController } from './publish-flow-controller'

type Props = PageProps<PublishFlowController>

/** As readers will see it. */
export function PreviewStep({ controller }: Props) {
  const { chapter, core } = controller
  if (core.form.value === 'book') return <BookPreview controller={controller} />
  return (
    <ChapterPreview
      title={chapter.title.value}
      body={chapter.body.value}
      number={1}
      header={chapter.images.headerPicture.value}
      pictureOf={chapter.images.illustration}
    />
  )
}

function BookPreview({ controller }: Props) {
  const text = useText(VarnelPublishFlowPageText)
  const { selected, preview, session, isAwaited, error } = controller.book
  const chapter = preview.chapter.value
  const index = preview.index.value
  const isLoading = preview.isLoading.value || (isAwaited.value && !error.value)
  const retry = () => void (session.peek() ? preview.select(index) : controller.loadCatalog())
  const choose = async () => {
    const options = selected.peek().map(({ title }, value) => ({ label: title.trim() || text.publishUntitled, value }))
    const place = await VarnelSheet.options({ title: text.bookSwitchChapter, options, selected: index })
    if (place !== undefined) void preview.select(place)
  }
  return (
    <>
      <div class={styles.bar}>
        <span class={styles.place}>{text.bookPreviewing({ current: index + 1, total: selected.value.length })}</span>
        <VarnelButton
          label={text.bookSwitchChapter}
          variant="plain"
          onPressed={() => void choose()}
          data-key="publish-flow-switch-chapter"
        />
      </div>
      {!chapter && isLoading && <VarnelSkeleton height={128} />}
      {!chapter && !isLoading && (
        <VarnelPageState
          drawing="letter"
          title={text.bookPreviewFailed}
          action={{ label: text.catalogRetry, onPress: retry }}
          compact
        />
      )}
      {chapter && (
        <ChapterPreview
          key={chapter.chapterDraftId}
          title={chapter.title}
          body={chapter.body}
          number={index + 1}
          header={null}
          pictureOf={() => null}
        />
      )}
    </>
  )
}

interface ChapterPreviewProps {
  readonly title: string
  readonly body: string
  readonly number: number
  readonly header: PictureSource | null
  readonly pictureOf: (digest: string) => Blob | null
}

function ChapterPreview({ title, body, number, header, pictureOf }: ChapterPreviewProps) {
  const text = useText(VarnelPublishFlowPageText)
  const ordinal = useChapterOrdinal()
  // Readers find the number above the title, once.
  const { rest: heading } = splitChapterTitle(title)
  const { image } = usePicture(header)
  const picture = (url: string, alt: string) => {
    const digest = ChapterIllustrations.digestOf(url)
    return digest && <Illustration picture={pictureOf(digest)} label={alt.trim() || text.illustrationSemanticLabel} />
  }
  return (
    <article class={styles.chapter} data-key="publish-flow-preview">
      <header class={styles.head}>
        <p class={styles.ordinal}>{ordinal(number)}</p>
        {heading && (
          <h2 class={styles.title} dir="auto">
            {heading}
          </h2>
        )}
        <span class={styles.rule} />
      </header>
      {image && <img {...image} class={styles.picture} alt={text.coverSemanticLabel} />}
      <VarnelMarkdown source={body} paragraphIndentEm={2} imageBuilder={picture} />
    </article>
  )
}

function Illustration({ picture, label }: { readonly picture: Blob | null; readonly label: string }) {
  const text = useText(VarnelPublishFlowPageText)
  const { image } = usePicture(picture)
  if (image) return <img {...image} class={styles.illustration} alt={label} />
  return (
    <div class={styles.missing} role="img" aria-label={text.illustrationUnavailable}>
      <VarnelIcon name="image" size={24} color="var(--text-tertiary)" />
    </div>
  )
}
