import { choice } from '../../choice'
import { at, format } from '../../text-kinds'
import { texts } from '../../texts'

/** Languages by their names in the language of the interface. */
export class VarnelLanguageText extends texts('components.language', {
  named: at(
    'names',
    choice(
      [
        'zhHans',
        'zhHant',
        'en',
        'ja',
        'ko',
        'vi',
        'hi',
        'th',
        'id',
        'ms',
        'fil',
        'my',
        'km',
        'lo',
        'ru',
        'es',
        'pt',
        'fr',
        'de',
        'ar',
        'fa',
        'tr',
      ],
      { otherwise: null },
    ),
  ),
}) {
  /** By the tag's `languageNameKey`; a language that we have no name for keeps the caller's short code. */
  name(languageNameKey: string, fallback: string): string {
    return this.named(languageNameKey) ?? fallback
  }
}

/** What shared components say that have only a word or two. */
export class VarnelComponentsText extends texts('components', {
  booklistLanguageRatio: at('booklist.languageRatio', format('language', 'percent')),
}) {}
