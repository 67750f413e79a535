import { type BookTagAxis, bookTagKeys } from '../../../core/book-tags'
import { choice } from '../../choice'
import { compact } from '../../placeholders'
import { at, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** What a book is about, in three groups of tags, and the sheets to choose them. */
export class VarnelBookTagText extends texts('pages.bookTags', {
  form: choice(bookTagKeys.form, { otherwise: null }),
  content: choice(bookTagKeys.content, { otherwise: null }),
  domain: choice(bookTagKeys.domain, { otherwise: null }),
  axisLabel: at('axis', choice(['form', 'content', 'domain'])),
  filterHint: choice(['form', 'content', 'domain']),
  all: plain,
  filter: plain,
  filterActive: format('count'),
  filterSemantic: format('count'),
  sheetTitle: plain,
  reset: plain,
  showResults: plain,
  showResultCount: plural(compact('count')),
  noResults: plain,
  countsLoading: plain,
  railSelected: format('count'),
  summaryLabel: plain,
  summaryEmpty: plain,
  domainHint: plain,
  unsupported: plain,
  pickerTitle: plain,
  pickerHint: plain,
  emptySelection: plain,
  required: plain,
  optional: plain,
  single: plain,
  upTo: format('max'),
  counter: format('current', 'max'),
  remove: format('label'),
  formRequired: plain,
  contentRequired: plain,
  contentLimit: format('max'),
  domainLimit: format('max'),
}) {
  label(axis: BookTagAxis, tag: string): string {
    return this[axis](tag) ?? tag
  }
}
