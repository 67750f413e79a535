import { counted, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** A booklist that AI puts together from the reader's own words. */
export class VarnelAiBooklistCreatePageText extends texts('pages.exploreAiBooklistCreate', {
  title: plain,
  back: plain,
  description: plain,
  promptHint: plain,
  exampleMystery: plain,
  exampleComfort: plain,
  preferences: plain,
  languages: plain,
  genres: plain,
  references: plain,
  referenceHint: plain,
  catalogBooks: plain,
  notes: plain,
  preferencesTooLong: plain,
  generate: plain,
  generating: plain,
  empty: plain,
  emptyDescription: plain,
  books: counted('count'),
  booksEmpty: plain,
  llmSource: plain,
  rulesSource: plain,
  degradedQuota: plain,
  degradedProvider: plain,
  degradedResultInvalid: plain,
  degradedGeneric: plain,
  save: plain,
  saving: plain,
  saved: plain,
  saveFailed: plain,
  viewCollection: plain,
  startNew: plain,
  generateFailed: plain,
  providerUnavailable: plain,
  noCandidates: plain,
  tooManyRequests: plain,
  expired: plain,
  candidateStale: plain,
  retry: plain,
}) {
  get examplePrompts(): readonly string[] {
    return [this.exampleMystery, this.exampleComfort]
  }
}
