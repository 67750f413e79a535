import { computed, signal } from '@preact/signals'
import { bookWishApi } from '../../api/home/book-wish-api'
import { Sending } from '../../common/sending/sending'
import { find } from '../../core/registry'
import { PageController } from '../../navigation/page-controller'
import { ContentTextLimits } from '../../text/content-text-limits'
import { VarnelSearchWishText } from '../../text/groups/search/search-text'
import { textNow } from '../../text/use-text'

export const longestName = 120
export const longestNote = 500

/** Asks for a book that isn't here yet. */
export class BookWishController extends PageController {
  private readonly start: string
  readonly title
  readonly author = signal('')
  readonly note = signal('')
  readonly sending = new Sending('BookWishController', {
    send: find(bookWishApi).submit,
    failed: () => textNow(VarnelSearchWishText).submitFailed,
  })

  constructor(query: string) {
    super()
    this.start = [...query.trim()].slice(0, longestName).join('')
    this.title = signal(this.start)
  }

  override hasChanges = (): boolean =>
    this.title.peek() !== this.start || this.author.peek() !== '' || this.note.peek() !== ''

  readonly canSubmit = computed(() => {
    const { fits } = ContentTextLimits
    const [title, author, note] = [this.title.value, this.author.value, this.note.value]
    const isShortEnough = fits(title, longestName) && fits(author, longestName) && fits(note, longestNote)
    return !this.sending.isBusy.value && title.trim() !== '' && isShortEnough
  })

  /** True when the wish has arrived. */
  submit = async (): Promise<boolean> => {
    if (!this.canSubmit.peek()) return false
    const [title, author, note] = [this.title, this.author, this.note].map((it) => it.peek().trim())
    const sent = await this.sending.run({ title: title!, authorHint: author || null, note: note || null })
    return sent?.end === 'done'
  }
}
