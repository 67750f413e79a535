import { graphemes } from '../../core/graphemes'
import { ContentTextLimits } from '../../text/content-text-limits'

export interface TypedText {
  readonly text: string
  /** Where the caret stands. */
  readonly caret: number
}

export interface TypingRules {
  /** The most characters that can be entered. */
  readonly maxInputLength?: number
  readonly digitsOnly?: boolean
}

/** What a field keeps of what was just typed or pasted into `previous`: the caret stands behind it. */
export function keptOfTyped({ text, caret }: TypedText, previous: string, rules: TypingRules): TypedText {
  let typed = text.slice(0, caret)
  let rest = text.slice(caret)
  if (rules.digitsOnly) {
    typed = typed.replace(/[^0-9]/g, '')
    rest = rest.replace(/[^0-9]/g, '')
  }
  const { maxInputLength = Number.POSITIVE_INFINITY } = rules
  // A text that was given too long may be edited, but not grow.
  const room = Math.max(maxInputLength, ContentTextLimits.length(previous)) - ContentTextLimits.length(rest)
  if (ContentTextLimits.length(typed) > room) typed = firstCharacters(typed, room)
  return { text: typed + rest, caret: typed.length }
}

/** Cuts between characters as readers see them, never inside a joined emoji. */
function firstCharacters(text: string, room: number): string {
  let kept = ''
  let length = 0
  for (const { segment } of graphemes.segment(text)) {
    length += ContentTextLimits.length(segment)
    if (length > room) break
    kept += segment
  }
  return kept
}
