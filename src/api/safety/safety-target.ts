export const SafetyTargetType = {
  work: 'work',
  user: 'user',
  collection: 'collection',
  workComment: 'work_comment',
  chapterComment: 'chapter_comment',
  paragraphComment: 'paragraph_comment',
  collectionDiscussionPost: 'collection_discussion_post',
  directMessage: 'direct_message',
  essay: 'essay',
  essayComment: 'essay_comment',
  personalLibraryComment: 'personal_library_comment',
} as const
export type SafetyTargetType = (typeof SafetyTargetType)[keyof typeof SafetyTargetType]

/** What a report or a block is about; the argument of "/safety". */
export class SafetyTarget {
  constructor(
    readonly type: SafetyTargetType,
    readonly targetId: string,
    /** Who wrote it, where that is known. */
    readonly authorId: string | null = null,
  ) {}

  /** The account that a block would concern. */
  get userId(): string | null {
    return this.type === SafetyTargetType.user ? this.targetId : this.authorId
  }

  /** Nobody reports themselves or their own words; works and booklists have other ways. */
  isSelfOf(userId: string | null): boolean {
    if (!userId || this.type === SafetyTargetType.work || this.type === SafetyTargetType.collection) return false
    return this.userId === userId
  }
}
