import type { Json } from '../../core/json'
import { date, type ModelOf, model, text } from '../../core/model'
import { BookTagSelection } from '../explore/book-tag-selection'

const rights = { original: 'author_owned', licensed: 'authorized', reprint: 'reprint', publicDomain: 'public_domain' }

/** Where the right to publish a work comes from. */
export type PublishSource = keyof typeof rights

/** Works that somebody else has written are named after their author, and free. */
export const isAttributed = (source: PublishSource): boolean => source === 'reprint' || source === 'publicDomain'

/** A new work as it is published: it appears with its first chapter. */
export interface AuthorPublishCommand {
  readonly title: string
  readonly workForm: 'serial' | 'single'
  readonly categoryKeys: readonly string[]
  readonly bookTags: BookTagSelection
  readonly communityTagKeys: readonly string[]
  readonly coverAssetId: string | null
  /** As codes of two letters. */
  readonly sourceLocale: string
  readonly source: PublishSource
  readonly isDeclared: boolean
  readonly proofId: string | null
  readonly originalAuthor: string
  /** An address, or a note in words. */
  readonly sourceReference: string
  readonly ageRating: 'all' | 'teen'
  readonly aiLevel: string
  /** Null for a free work. */
  readonly chapterPriceCoins: number | null
  readonly workUnlockPriceCoins: number | null
  readonly firstChapter:
    | { readonly title: string; readonly body: string; readonly headerAssetId: string | null }
    /** One of an imported book. */
    | { readonly importDraftId: string }
}

export const isWebAddress = (reference: string): boolean => /^https?:\/\//i.test(reference.trim())

function attributionOf({ originalAuthor, sourceReference }: AuthorPublishCommand): Json {
  const reference = sourceReference.trim()
  return {
    original_author: originalAuthor.trim(),
    ...(reference && { [isWebAddress(reference) ? 'source_url' : 'source_note']: reference }),
  }
}

function trialOf({ workForm, chapterPriceCoins, workUnlockPriceCoins }: AuthorPublishCommand): Json {
  const isFree = chapterPriceCoins === null && workUnlockPriceCoins === null
  if (isFree) return { trial_mode: 'characters', trial_value: 0 }
  return workForm === 'serial'
    ? { trial_mode: 'chapters', trial_value: 5 }
    : { trial_mode: 'characters', trial_value: 2000 }
}

export const publishCommandJson = (command: AuthorPublishCommand): Json => {
  const { source, proofId, firstChapter, chapterPriceCoins, workUnlockPriceCoins } = command
  const needsProof = source === 'licensed' || source === 'reprint'
  const isFree = chapterPriceCoins === null && workUnlockPriceCoins === null
  return {
    title: command.title.trim(),
    work_form: command.workForm,
    category_keys: command.categoryKeys,
    ...(!BookTagSelection.isEmpty(command.bookTags) && BookTagSelection.toJson(command.bookTags)),
    community_tag_keys: command.communityTagKeys,
    ...(command.coverAssetId && { cover_asset_id: command.coverAssetId }),
    source_locale: command.sourceLocale,
    rights: {
      type: rights[source],
      declaration_accepted: command.isDeclared,
      proof_refs: needsProof && proofId ? [proofId] : [],
    },
    ...(isAttributed(source) && { attribution: attributionOf(command) }),
    governance: {
      age_rating: command.ageRating === 'all' ? 'general' : 'r15',
      ai_creation_level: command.aiLevel.toUpperCase(),
    },
    commercial: {
      currency: 'CNY',
      type: isFree ? 'free' : 'paid',
      price_micros: 0,
      ...(chapterPriceCoins !== null && { chapter_price_coins: chapterPriceCoins }),
      ...(workUnlockPriceCoins !== null && { work_unlock_price_coins: workUnlockPriceCoins }),
      ...trialOf(command),
    },
    curation: { accept_tips: false },
    first_chapter:
      'importDraftId' in firstChapter
        ? { import_draft_id: firstChapter.importDraftId }
        : {
            title: firstChapter.title.trim(),
            source_markdown: firstChapter.body,
            ...(firstChapter.headerAssetId && { header_asset_id: firstChapter.headerAssetId }),
          },
  }
}

/** What became of it. */
export const AuthorPublishResult = model(
  {
    publishedAt: date('published_at'),
    workId: text('work_id'),
    /** The first one. */
    chapterId: text('chapter_id'),
    publicationStatus: text('publication_status'),
    readerVisibility: text('reader_visibility'),
    reviewStatus: text('review_status'),
  },
  {
    isPublished: ({ publicationStatus, readerVisibility, reviewStatus, publishedAt }) =>
      publicationStatus === 'published' &&
      readerVisibility === 'public' &&
      ['post_publish_sampling', 'pre_publish_hold'].includes(reviewStatus) &&
      publishedAt !== null,
    /** Somebody looks at it first. */
    isHeld: ({ publicationStatus, readerVisibility, reviewStatus, publishedAt }) =>
      publicationStatus === 'review_hold' &&
      readerVisibility === 'private' &&
      reviewStatus === 'pre_publish_hold' &&
      publishedAt === null,
  },
)
export interface AuthorPublishResult extends ModelOf<typeof AuthorPublishResult> {}

/** A work in the public domain that somebody has published already. */
export const PublicDomainDuplicate = model({ title: text('title'), author: text('author_name') })
export interface PublicDomainDuplicate extends ModelOf<typeof PublicDomainDuplicate> {}

export const longestWorkTitle = 500
export const longestWorkSummary = 4000
