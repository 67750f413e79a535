/** The marker behind a paragraph that readers have commented on. */
export interface ReaderParagraphCommentBadge {
  readonly paragraphId: string
  readonly paragraphIndex: number
  readonly commentCount: number
}
