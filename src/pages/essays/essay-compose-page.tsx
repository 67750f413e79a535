import { useRef } from 'preact/hooks'
import { essayTopicKey, essayTopicNames, essayTopicTokens, mostEssayTopics } from '../../common/essays/essay-topic-text'
import { type PageProps, pageModule } from '../../navigation/route'
import { keepKeyboard, keyboardInset } from '../../platform/screen'
import { VarnelEssayComponentText } from '../../text/groups/components/essay-text'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { VarnelInlineError } from '../../text/inline-error'
import { useText } from '../../text/use-text'
import { VarnelAppBar } from '../../ui/bars/varnel-app-bar'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelTag } from '../../ui/controls/varnel-tag'
import type { TextElement } from '../../ui/input/text-control'
import { VarnelInput } from '../../ui/input/varnel-input'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { EssayComposeController, longestText, longestTitle } from './essay-compose-controller'
import styles from './essay-compose-page.module.css'
import { EssayPictures } from './essay-pictures'
import type { Edited, WrittenPlace } from './essay-topics'

type Props = PageProps<EssayComposeController>

function EssayComposePage({ controller }: Props) {
  const text = useText(VarnelEssaysPageText)
  return (
    <div class={styles.page} style={{ '--keyboard': `${keyboardInset.value}px` }}>
      <VarnelAppBar title={controller.isNew.value ? text.composeTitle : text.editTitle} backLabel={text.back} />
      <Content controller={controller} />
    </div>
  )
}

function Content({ controller }: Props) {
  const text = useText(VarnelEssaysPageText)
  if (controller.isLoading.value) {
    return (
      <main class={styles.waiting}>
        <VarnelSpinner size={24} />
      </main>
    )
  }
  if (controller.hasFailed.value) {
    const action = { label: text.retry, onPress: () => void controller.load(), 'data-key': 'essay-compose-retry' }
    return (
      <main class={styles.waiting}>
        <VarnelPageState drawing="letter" title={text.loadFailed} action={action} />
      </main>
    )
  }
  return <Writing controller={controller} />
}

function Writing({ controller }: Props) {
  const text = useText(VarnelEssaysPageText)
  const { topic } = useText(VarnelEssayComponentText)
  const { topics, title, text: body } = controller
  const field = useRef<TextElement>(null)
  const isFree = !controller.isPublishing.value

  const place = (): WrittenPlace => {
    const element = field.current
    const hasFocus = element !== null && document.activeElement === element
    const selection = hasFocus ? { start: element.selectionStart ?? 0, end: element.selectionEnd ?? 0 } : null
    return { text: element?.value ?? body.peek(), selection }
  }
  const follow = () => topics.follow(place())
  const write = (edited: Edited | null) => {
    const element = field.current
    if (!element) return
    if (edited) {
      element.value = edited.text
      body.value = edited.text
    }
    element.focus()
    if (edited) element.setSelectionRange(edited.caret, edited.caret)
    follow()
  }
  return (
    <>
      <main class={styles.scroll}>
        <div class={styles.column}>
          <EssayPictures controller={controller} />
          <VarnelInput
            text={title}
            hint={text.titleHint}
            plain
            textStyle="500 var(--serif-text2)"
            textInputAction="next"
            enabled={isFree}
            trailing={<TitleCounter controller={controller} />}
            data-key="essay-compose-title"
          />
          {/* biome-ignore lint/a11y/noStaticElementInteractions: follows the caret of the field within. */}
          <div onKeyUp={follow} onClick={follow} onFocusOut={follow} onInput={follow}>
            <VarnelInput
              text={body}
              hint={text.bodyHint}
              plain
              minLines={6}
              maxLines={null}
              textStyle="400 var(--serif-text3)"
              enabled={isFree}
              inputRef={field}
              drawn={drawTopics}
              data-key="essay-compose-body"
            />
          </div>
          {/* biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus where it is. */}
          <div class={styles.topics} onMouseDown={keepKeyboard}>
            <VarnelTag
              label={text.topicButton}
              onTap={() => isFree && write(topics.begin(place()))}
              data-key="essay-compose-add-topic"
            />
            {topics.offered.value.map((name) => (
              <VarnelTag
                key={name}
                label={topic({ name })}
                muted
                onTap={() => isFree && write(topics.write(place(), name))}
                data-key={`essay-compose-suggested-topic-${name}`}
              />
            ))}
          </div>
        </div>
      </main>
      {isFree && topics.isBeingWritten.value && (
        // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus where it is.
        <div class={styles.panel} onMouseDown={keepKeyboard}>
          <Suggestions controller={controller} onChosen={(name) => write(topics.write(place(), name))} />
        </div>
      )}
      <Toolbar controller={controller} onTopic={() => isFree && write(topics.begin(place()))} />
    </>
  )
}

/** The same text with the topics in colour that the essay gets. */
function drawTopics(text: string) {
  const taken = new Set(essayTopicNames(text).slice(0, mostEssayTopics).map(essayTopicKey))
  const tokens = essayTopicTokens(text).filter(({ name }) => taken.has(essayTopicKey(name)))
  const starts = [0, ...tokens.map(({ end }) => end)]
  return starts.map((from, index) => {
    const token = tokens[index]
    return (
      <span key={from}>
        {text.slice(from, token?.start)}
        {token && <span class={styles.topic}>{text.slice(token.start, token.end)}</span>}
      </span>
    )
  })
}

function TitleCounter({ controller }: Props) {
  const { counter } = useText(VarnelEssaysPageText)
  const count = [...controller.title.value.trim()].length
  if (count === 0) return null
  return (
    <span class={count > longestTitle ? `${styles.counter} ${styles.excess}` : styles.counter}>
      {counter({ count, max: longestTitle })}
    </span>
  )
}

interface SuggestionsProps extends Props {
  readonly onChosen: (name: string) => void
}

function Suggestions({ controller: { topics }, onChosen }: SuggestionsProps) {
  const text = useText(VarnelEssaysPageText)
  const { topic } = useText(VarnelEssayComponentText)
  const suggestions = topics.suggestions.value
  if (suggestions.length === 0) return <p class={styles.typeOn}>{text.topicTypeHint}</p>
  return (
    <ul>
      {suggestions.map(({ name, essayCount }) => (
        <li key={name}>
          <VarnelPressable
            class={styles.suggestion}
            onTap={() => onChosen(name)}
            data-key={`essay-compose-topic-${name}`}
          >
            <span class={`${styles.name} ${styles.topic}`}>{topic({ name })}</span>
            {essayCount !== null && (
              <span class={styles.count}>
                {essayCount === 0 ? text.topicNew : text.topicEssayCount({ count: essayCount })}
              </span>
            )}
          </VarnelPressable>
        </li>
      ))}
    </ul>
  )
}

interface ToolbarProps extends Props {
  readonly onTopic: () => void
}

/** How far the essay is, and what sends it. */
function Toolbar({ controller, onTopic }: ToolbarProps) {
  const text = useText(VarnelEssaysPageText)
  const error = controller.error.value
  const uploads = controller.uploads.value
  const obstacle = controller.obstacle.value
  const warning = obstacle ? text[obstacle] : controller.topics.isOverLimit.value ? text.topicOverflow : null
  const isPublishing = controller.isPublishing.value
  const status = uploads ? text.uploading(uploads) : null
  return (
    <footer class={styles.toolbar}>
      {error && (
        <p class={styles.excess} role="alert" data-key="essay-compose-error">
          {VarnelInlineError.value(error)}
        </p>
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only keeps the focus where it is. */}
      <div class={styles.actions} onMouseDown={keepKeyboard}>
        {keyboardInset.value > 0 && (
          <VarnelButton
            label={text.topicButton}
            variant="plain"
            onPressed={onTopic}
            data-key="essay-compose-add-topic-shortcut"
          />
        )}
        <p class={warning && !isPublishing ? `${styles.status} ${styles.warning}` : styles.status} role="status">
          {status ?? warning ?? text.counter({ count: controller.length.value, max: longestText })}
        </p>
        <VarnelButton
          label={controller.isNew.value ? text.publish : text.save}
          loading={isPublishing}
          onPressed={controller.canPublish.value || isPublishing ? () => void controller.publish() : undefined}
          data-key="essay-compose-publish"
        />
      </div>
    </footer>
  )
}

export default pageModule({
  page: EssayComposePage,
  controller: (essayId: string | undefined) => new EssayComposeController(essayId),
})
