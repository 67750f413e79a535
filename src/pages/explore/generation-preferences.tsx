import { signal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useMemo } from 'preact/hooks'
import type { Latest } from '../../core/latest'
import { VarnelAiBooklistCreatePageText } from '../../text/groups/explore/ai-booklist-create-text'
import { VarnelExploreWorkListPageText } from '../../text/groups/explore/explore-work-list-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelRemovableChip } from '../../ui/controls/varnel-removable-chip'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelSupportedLanguage } from '../../ui/language/supported-language'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import type { AiBooklistController } from './ai-booklist-controller'
import { longestNotes, mostChoices, mostReferences } from './generation-form'
import styles from './generation-preferences.module.css'

interface Props {
  readonly controller: AiBooklistController
}

/**
 * Narrows the wish for books: by genre, language and books that the reader likes. Folded, since all of it may be left
 * out.
 */
export function GenerationPreferences({ controller }: Props) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const isOpen = useMemo(() => signal(false), [])
  const toggle = () => {
    isOpen.value = !isOpen.peek()
    if (isOpen.peek() && controller.genres.peek() === null) void controller.loadGenres()
  }
  return (
    <div class={styles.panel}>
      <VarnelButton
        label={text.preferences}
        variant="bordered"
        size="large"
        aria-pressed={isOpen.value}
        onPressed={toggle}
        data-key="ai-booklist-preferences"
      />
      {isOpen.value && (
        <>
          <Languages controller={controller} />
          <Genres controller={controller} />
          <References controller={controller} />
          <h3 class={styles.heading}>{text.notes}</h3>
          <VarnelInput
            text={controller.form.notes}
            hint={text.notes}
            minLines={2}
            maxLines={4}
            maxLength={longestNotes}
            enabled={!controller.isBusy}
          />
        </>
      )}
    </div>
  )
}

interface ChoiceProps extends Props {
  readonly of: 'locales' | 'categories'
  readonly items: readonly { readonly key: string; readonly label: string }[]
}

function Choices({ controller, of, items }: ChoiceProps) {
  const chosen = controller.form[of].value
  const tap = (key: string) => {
    if (!controller.isBusy) controller.form.toggle(of, key)
  }
  const isFree = (key: string) => chosen.includes(key) || (!controller.isBusy && chosen.length < mostChoices)
  return (
    <div class={styles.tags}>
      {items.map(({ key, label }) => (
        <VarnelTag
          key={key}
          label={label}
          selected={chosen.includes(key)}
          onTap={isFree(key) ? () => tap(key) : undefined}
        />
      ))}
    </div>
  )
}

function Languages({ controller }: Props) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const items = VarnelSupportedLanguage.all.map((language) => ({
    key: VarnelSupportedLanguage.policyLocale(language),
    label: VarnelSupportedLanguage.label(language),
  }))
  return (
    <>
      <h3 class={styles.heading}>{text.languages}</h3>
      <Choices controller={controller} of="locales" items={items} />
    </>
  )
}

function Genres({ controller }: Props) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const items = (controller.genres.value ?? []).map(({ key, displayName }) => ({ key, label: displayName || key }))
  return (
    <>
      <h3 class={styles.heading}>{text.genres}</h3>
      <Loaded items={controller.genres.value} loads={controller.genreLoads} onRetry={controller.loadGenres}>
        <Choices controller={controller} of="categories" items={items} />
      </Loaded>
    </>
  )
}

function References({ controller }: Props) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const { form, works, workLoads, loadWorks } = controller
  const areWorksOpen = useMemo(() => signal(false), [])
  const references = form.references.value
  const isFull = references.length >= mostReferences
  const toggleWorks = () => {
    areWorksOpen.value = !areWorksOpen.peek()
    if (areWorksOpen.peek() && works.peek() === null) void loadWorks()
  }
  return (
    <>
      <h3 class={styles.heading}>{text.references}</h3>
      <VarnelInput
        text={form.typedReference}
        hint={text.referenceHint}
        textInputAction="done"
        enabled={!controller.isBusy && !isFull}
        onSubmitted={(title) => form.addReference(title)}
        data-key="ai-booklist-reference"
      />
      {references.length > 0 && (
        <div class={styles.chips}>
          {references.map((reference) =>
            controller.isBusy ? (
              <VarnelTag key={reference.id ?? reference.title} label={reference.title} />
            ) : (
              <VarnelRemovableChip
                key={reference.id ?? reference.title}
                label={reference.title}
                onRemove={() => form.removeReference(reference)}
              />
            ),
          )}
        </div>
      )}
      <VarnelButton label={text.catalogBooks} variant="bordered" size="large" onPressed={toggleWorks} />
      {areWorksOpen.value && (
        <Loaded items={works.value} loads={workLoads} onRetry={loadWorks}>
          <div class={styles.tags}>
            {works.value?.map(({ workId, title }) => {
              const own = references.find(({ id }) => id === workId)
              const choose = () => (own ? form.removeReference(own) : form.addReference(title, workId))
              const isFree = !controller.isBusy && (own || !isFull)
              return (
                <VarnelTag
                  key={workId}
                  label={title}
                  selected={own !== undefined}
                  onTap={isFree ? choose : undefined}
                />
              )
            })}
          </div>
        </Loaded>
      )}
    </>
  )
}

interface LoadedProps {
  readonly items: readonly unknown[] | null
  readonly loads: Latest
  readonly onRetry: () => Promise<void>
  readonly children: ComponentChildren
}

/** Something to choose from that comes from the server. */
function Loaded({ items, loads, onRetry, children }: LoadedProps) {
  const text = useText(VarnelAiBooklistCreatePageText)
  const { empty } = useText(VarnelExploreWorkListPageText)
  if (items?.length === 0) return <p class={styles.note}>{empty}</p>
  if (items) return <>{children}</>
  if (loads.failure.value && !loads.busy.value) {
    return <VarnelButton label={text.retry} variant="bordered" size="large" onPressed={() => void onRetry()} />
  }
  return <VarnelSpinner size={20} />
}
