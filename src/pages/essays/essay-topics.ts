import { batch, computed, type ReadonlySignal, signal } from '@preact/signals'
import { readerEssayApi } from '../../api/essays/reader-essay-api'
import { essaySession } from '../../common/essays/essay-session'
import {
  type EssayTopicQuery,
  essayTopicAt,
  essayTopicKey,
  essayTopicNames,
  essayTopicTokens,
  isEssayTopicName,
  mostEssayTopics,
} from '../../common/essays/essay-topic-text'
import { developerLog } from '../../core/developer-log'
import { find } from '../../core/registry'
import type { PageController } from '../../navigation/page-controller'
import { BackendApiError } from '../../net/backend-api-error'
import { asFailure } from '../../platform/failure'
import { VarnelEssaysPageText } from '../../text/groups/essays/essays-text'
import { textNow } from '../../text/use-text'
import { VarnelToast } from '../../ui/toast/varnel-toast'

const mostOffered = 10
const mostSuggestions = 20
/** After the last letter, in milliseconds. */
const patience = 350

export interface TopicSuggestion {
  readonly name: string
  /** Null where nobody knows yet how many essays it has. */
  readonly essayCount: number | null
}

/** A text with what is selected in it; no selection where the field hasn't the focus. */
export interface WrittenPlace {
  readonly text: string
  readonly selection: { readonly start: number; readonly end: number } | null
}

export interface Edited {
  readonly text: string
  readonly caret: number
}

/** The topics that an author writes into an essay as "#name", and those that they are offered. */
export class EssayTopics {
  private readonly session = find(essaySession)
  /** What is being written at the caret. */
  private readonly query = signal<EssayTopicQuery | null>(null)
  /** How many essays the server has told of, by the topics' keys. */
  private readonly counts = signal<ReadonlyMap<string, number>>(new Map())
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(
    life: PageController,
    private readonly text: ReadonlySignal<string>,
  ) {
    life.onClose(() => clearTimeout(this.timer))
  }

  readonly isBeingWritten = computed(() => this.query.value !== null)
  readonly isOverLimit = computed(() => essayTopicNames(this.text.value).length > mostEssayTopics)

  /** Topics that the reader has met elsewhere, and not written here. */
  readonly offered = computed((): readonly string[] => {
    const keys = keysIn(this.text.value)
    return this.seen()
      .filter(({ key }) => !keys.has(key))
      .slice(0, mostOffered)
      .map(({ name }) => name)
  })

  readonly suggestions = computed((): readonly TopicSuggestion[] => {
    const query = this.query.value
    if (!query) return []
    const typed = essayTopicKey(query.name)
    const others = keysIn(this.text.value, query)
    const seen = this.seen().filter(({ key }) => !others.has(key))
    const exact = seen.filter(({ key }) => key === typed)
    const own = typed !== '' && exact.length === 0 && !others.has(typed)
    return [
      ...exact,
      ...(own ? [{ name: query.name, essayCount: this.counts.value.get(typed) ?? null }] : []),
      ...seen.filter(({ key }) => key !== typed && key.startsWith(typed)),
      ...seen.filter(({ key }) => !key.startsWith(typed) && key.includes(typed)),
    ].slice(0, mostSuggestions)
  })

  /** The author writes, or moves the caret. */
  follow({ text, selection }: WrittenPlace): void {
    const isCaret = selection !== null && selection.start === selection.end
    this.query.value = isCaret ? essayTopicAt(text, selection.start) : null
    clearTimeout(this.timer)
    const name = this.query.value?.name ?? ''
    if (name !== '' && !this.counts.peek().has(essayTopicKey(name))) {
      this.timer = setTimeout(() => void this.look(name), patience)
    }
  }

  /** Begins a topic where the caret is; null where one is begun already, or there are enough. */
  begin({ text, selection }: WrittenPlace): Edited | null {
    if (this.query.peek()?.name === '') return null
    if (keysIn(text).size >= mostEssayTopics) return tellLimit()
    const { start, end } = selection ?? { start: text.length, end: text.length }
    const mark = `${gapAfter(text.slice(0, start))}#`
    return { text: text.slice(0, start) + mark + text.slice(end), caret: start + mark.length }
  }

  /** Writes a topic: in the place of the one that is begun, or where the caret is. */
  write({ text, selection }: WrittenPlace, name: string): Edited | null {
    const query = this.query.peek()
    const others = keysIn(text, query)
    if (!others.has(essayTopicKey(name)) && others.size >= mostEssayTopics) return tellLimit()
    const { start, end } = query ?? selection ?? { start: text.length, end: text.length }
    const head = `${text.slice(0, start)}${query ? '' : gapAfter(text.slice(0, start))}#${name}`
    const rest = text.slice(end)
    return { text: `${head}${/^[ 　]/.test(rest) ? '' : ' '}${rest}`, caret: head.length + 1 }
  }

  private seen() {
    return this.session
      .seenTopics()
      .filter(({ topic }) => isEssayTopicName(topic.displayName))
      .map(({ topic }) => {
        const key = essayTopicKey(topic.displayName)
        const essayCount = this.counts.value.get(key) ?? this.session.essayCountOf(topic)
        return { name: topic.displayName, key, essayCount }
      })
      .filter(({ key }, index, all) => all.findIndex((other) => other.key === key) === index)
  }

  private async look(name: string): Promise<void> {
    const learn = (count: number) => {
      this.counts.value = new Map(this.counts.peek()).set(essayTopicKey(name), count)
    }
    try {
      const { topic, essayCount } = await find(readerEssayApi).topicEssays(name, undefined, 1).ask()
      batch(() => {
        this.session.noteTopicCount(topic, essayCount)
        learn(essayCount)
      })
    } catch (thrown) {
      const failure = asFailure(thrown)
      if (failure instanceof BackendApiError && failure.isGone) learn(0)
      else developerLog('EssayTopics', 'A topic was not looked up', failure)
    }
  }
}

/** Of the topics in a text, less the one that is being written. */
const keysIn = (text: string, query: EssayTopicQuery | null = null): ReadonlySet<string> =>
  new Set(
    essayTopicTokens(text)
      .filter(({ start }) => start !== query?.start)
      .map(({ name }) => essayTopicKey(name)),
  )

/** A mark right behind a word would belong to that. */
const gapAfter = (before: string): string => (before === '' || /\s$/.test(before) ? '' : ' ')

function tellLimit(): null {
  VarnelToast.show(textNow(VarnelEssaysPageText).topicLimit)
  return null
}
