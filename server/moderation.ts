import { Refusal } from './refusal'
import { type Body, requiredText } from './request'

export type ReviewState = 'published' | 'pending' | 'rejected'

/** What a reader writes is published at once, unless one of these words asks for another outcome. */
const words: Readonly<Record<'pending' | 'rejected', RegExp>> = {
  rejected: /#rejected|#不通过/i,
  pending: /#pending|#待审核/i,
}

export function reviewStateOf(text: string): ReviewState {
  if (words.rejected.test(text)) return 'rejected'
  return words.pending.test(text) ? 'pending' : 'published'
}

/** A text that somebody wants to publish. */
export function writtenText(body: Body, field = 'body', longest = 5000): string {
  const text = requiredText(body, field).trim()
  if ([...text].length > longest) throw new Refusal(400, 'value_too_long', { field })
  return text
}
