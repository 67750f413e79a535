import { avatarTiles } from '../../common/booklists/collection-row'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelAiBooklistCreatePageText } from '../../text/groups/explore/ai-booklist-create-text'
import { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelBookCover } from '../../ui/covers/varnel-book-cover'
import { VarnelCollectionAvatar } from '../../ui/covers/varnel-collection-avatar'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelPage } from '../../ui/page/varnel-page'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../ui/states/varnel-skeleton-group'
import { AiBooklistController } from './ai-booklist-controller'
import styles from './ai-booklist-page.module.css'
import type { BooklistDraft } from './booklist-generation'
import { GenerationPreferences } from './generation-preferences'

type Props = PageProps<AiBooklistController>

function AiBooklistCreatePage({ controller }: Props) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const { form, generation, generate } = controller
  const isGenerating = generation.isBusy.value
  const begin = (prompt: string) => {
    form.prompt.value = prompt
    void generate()
  }
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={16}>
      <p class={styles.note}>{text.description}</p>
      <VarnelInput
        text={form.prompt}
        hint={text.promptHint}
        minLines={3}
        maxLines={5}
        textInputAction="done"
        onSubmitted={() => void generate()}
        data-key="ai-booklist-prompt"
      />
      {generation.run.value === null && (
        <div class={styles.examples}>
          {text.examplePrompts.map((example) => (
            <VarnelTag key={example} label={example} onTap={controller.isBusy ? undefined : () => begin(example)} />
          ))}
        </div>
      )}
      <GenerationPreferences controller={controller} />
      <VarnelButton
        label={isGenerating ? text.generating : text.generate}
        size="large"
        loading={isGenerating}
        onPressed={controller.canGenerate || isGenerating ? () => void generate() : undefined}
        data-key="ai-booklist-generate"
      />
      <Result controller={controller} />
    </VarnelPage>
  )
}

function Result({ controller }: Props) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const { generation } = controller
  const draft = generation.draft.value
  const failure = generation.failure.value
  if (draft) return <Draft controller={controller} draft={draft} />
  if (generation.isBusy.value) {
    return (
      <VarnelSkeletonGroup>
        <div class={styles.skeleton} data-key="ai-booklist-skeleton">
          <VarnelSkeleton height={120} radius="var(--radius-lg)" />
          <VarnelSkeleton height={180} radius="var(--radius-lg)" />
        </div>
      </VarnelSkeletonGroup>
    )
  }
  if (failure) {
    return (
      <VarnelPageState
        compact
        drawing="letter"
        title={VarnelInlineError.value(failure)}
        action={{ label: text.retry, onPress: () => void controller.retry(), 'data-key': 'ai-booklist-retry' }}
      />
    )
  }
  return <VarnelPageState compact drawing="quill" title={text.empty} message={text.emptyDescription} />
}

function Draft({ controller, draft }: Props & { readonly draft: BooklistDraft }) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const { generation } = controller
  const failure = generation.failure.value
  const { title, description, books, isByRules } = draft
  const source = generation.isBusy.value ? text.generating : isByRules ? text.rulesSource : text.llmSource
  return (
    <section class={styles.draft} data-key="ai-booklist-draft">
      <p class={styles.note}>{source}</p>
      <DegradedNotice controller={controller} />
      {failure && (
        <p class={styles.error} role="alert">
          {VarnelInlineError.value(failure)}
        </p>
      )}
      {generation.isOver && (
        <VarnelButton label={text.startNew} variant="bordered" onPressed={() => void controller.startNew()} />
      )}
      <div class={styles.head}>
        <VarnelCollectionAvatar name={title} tiles={avatarTiles(books)} size={56} />
        <div class={styles.names}>
          <h2 class={styles.title} dir="auto">
            {title}
          </h2>
          {description && (
            <p class={styles.note} dir="auto">
              {description}
            </p>
          )}
        </div>
      </div>
      <p class={styles.note}>{text.books({ count: books.length })}</p>
      {books.length === 0 ? (
        <VarnelPageState compact title={text.booksEmpty} />
      ) : (
        <ul class={styles.books}>
          {books.map((book) => (
            <li key={book.workId} class={styles.book}>
              <VarnelBookCover imageUrl={book.coverUrl} title={book.title} height={67} />
              <span class={styles.names}>
                <span class={styles.bookTitle} dir="auto">
                  {book.title}
                </span>
                {book.author && <span class={styles.author}>{book.author}</span>}
              </span>
            </li>
          ))}
        </ul>
      )}
      <Saving controller={controller} />
    </section>
  )
}

function DegradedNotice({ controller }: Props) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const run = controller.generation.run.value
  if (run?.status !== 'ready_degraded') return null
  const notices: Readonly<Record<string, string>> = {
    generation_quota_exceeded: text.degradedQuota,
    generation_provider_unavailable: text.degradedProvider,
    generation_result_invalid: text.degradedResultInvalid,
  }
  return (
    <p class={styles.note} data-key="ai-booklist-degraded-notice">
      {notices[run.errorCode ?? ''] ?? text.degradedGeneric}
    </p>
  )
}

function Saving({ controller }: Props) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const { savedId, saveFailure, canSave, save } = controller
  const isSaving = controller.isSaving.value
  if (savedId) {
    return (
      <>
        <p class={styles.saved} role="status">
          {text.saved}
        </p>
        <VarnelButton
          label={text.viewCollection}
          size="large"
          onPressed={controller.openSaved}
          data-key="ai-booklist-view-collection"
        />
      </>
    )
  }
  return (
    <>
      {saveFailure.value && (
        <p class={styles.error} role="alert">
          {VarnelInlineError.value(saveFailure.value)}
        </p>
      )}
      <VarnelButton
        label={isSaving ? text.saving : text.save}
        size="large"
        loading={isSaving}
        onPressed={canSave || isSaving ? () => void save() : undefined}
        data-key="ai-booklist-save"
      />
    </>
  )
}

export default pageModule({
  page: AiBooklistCreatePage,
  controller: (prompt: string | undefined) => new AiBooklistController(prompt ?? ''),
})
