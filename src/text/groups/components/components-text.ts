import { at, format } from '../../text-kinds'
import { texts } from '../../texts'

/** What shared components say that have only a word or two. */
export class VarnelComponentsText extends texts('components', {
  booklistLanguageRatio: at('booklist.languageRatio', format('language', 'percent')),
}) {}
