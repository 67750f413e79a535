import { Behavior } from '../core/behavior'
import { developerLog } from '../core/developer-log'
import { asFailure } from '../platform/failure'
import { type ShareResult, share } from '../platform/share'
import { VarnelReaderHighlightText } from '../text/groups/reader/highlight-text'
import { textNow } from '../text/use-text'
import { VarnelToast } from '../ui/toast/varnel-toast'

/** Null when the device refused. */
async function offer(source: string, title: string, lines: readonly string[]): Promise<ShareResult | null> {
  try {
    const text = lines.filter((line) => line !== '').join('\n')
    const way = await share({ title: title || undefined, text })
    if (way === 'copied') VarnelToast.show(textNow(VarnelReaderHighlightText).copied)
    return way
  } catch (thrown) {
    developerLog(source, '系统分享失败', asFailure(thrown))
    return null
  }
}

interface SharedWork {
  readonly workId: string
  readonly title: string
  readonly author: string
  readonly summary: string
}

export async function shareWork({ workId, title, author, summary }: SharedWork): Promise<void> {
  if (await offer('shareWork', title, [title, author, summary])) {
    Behavior.track('share', { workId, properties: { target_type: 'work' } })
  }
}

interface SharedEssay {
  readonly title: string
  readonly authorName: string
  readonly plainText: string
}

const excerptLength = 80

export async function shareEssay({ title, authorName, plainText }: SharedEssay): Promise<void> {
  // Half of an emoji is left out.
  const start = plainText.slice(0, excerptLength).replace(/[\uD800-\uDBFF]$/, '')
  const excerpt = plainText.length > excerptLength ? `${start}…` : plainText
  await offer('shareEssay', title, [title, authorName, excerpt])
}

interface SharedCollection {
  readonly collectionId: string
  readonly title: string
  readonly ownerLabel: string
  readonly description: string
  readonly books: readonly { readonly title: string; readonly author: string }[]
}

/** A booklist as a text that can be read without the app. */
export async function shareCollection(collection: SharedCollection): Promise<ShareResult | null> {
  const { collectionId, title, ownerLabel, description, books } = collection
  const lines = books.map((book, place) => `${place + 1}. ${book.title} - ${book.author}`)
  const result = await offer('shareCollection', title, [title, ownerLabel, description, ...lines])
  if (result) Behavior.track('share', { collectionId, properties: { target_type: 'collection' } })
  return result
}

interface SharedQuote {
  readonly workId: string
  readonly chapterId: string
  /** Of the work. */
  readonly title: string
  readonly quote: string
  /** As the server counts it: it has no word of its own for a passage that isn't marked. */
  readonly kind: 'highlight' | 'other'
}

export async function shareQuote({ workId, chapterId, title, quote, kind }: SharedQuote): Promise<void> {
  if (quote.trim() === '') return
  const text = textNow(VarnelReaderHighlightText).shareText({ quote, work: title })
  if (await offer('shareQuote', '', [text])) {
    Behavior.track('share', { workId, chapterId, properties: { target_type: kind } })
  }
}
