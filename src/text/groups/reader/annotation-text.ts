import { choice } from '../../choice'
import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Notes and terms in the text, and the panel that lists them. */
export class VarnelReaderAnnotationText extends texts('reader.annotation', {
  title: plain,
  cultureTab: plain,
  termsTab: plain,
  displayLabel: plain,
  displayInline: plain,
  displayBubble: plain,
  displayInlineHint: plain,
  displayBubbleHint: plain,
  emptyCulture: plain,
  emptyFootnotes: plain,
  emptyTerms: plain,
  endnotes: plain,
  footnoteLabel: plain,
  returnToNoteReference: plain,
  /** Who wrote a note; null when nobody is named. */
  sourceNoteRole: choice(
    {
      author: 'noteRoleAuthor',
      print_editor: 'noteRolePrintEditor',
      digital_editor: 'noteRoleDigitalEditor',
      translator: 'noteRoleTranslator',
    },
    { otherwise: null },
  ),
  termForms: plain,
  termTranslation: plain,
  termTargetLine: format('text'),
  termMarksLabel: plain,
  termMarksHint: plain,
  termsScope: plain,
  termsLoadFailed: plain,
  termExplainLogin: plain,
  termExplainSlow: plain,
  termFeedback: plain,
  termFeedbackTitle: plain,
  termFeedbackReasonLabel: plain,
  termFeedbackReason: choice({
    wrong_translation: 'termFeedbackReasonTranslation',
    boundary_or_invalid: 'termFeedbackReasonBoundary',
    wrong_explanation: 'termFeedbackReasonExplanation',
    spoiler: 'termFeedbackReasonSpoiler',
    other: 'termFeedbackReasonOther',
  }),
  termFeedbackNotePlaceholder: plain,
  termFeedbackSubmit: plain,
  termFeedbackSubmitted: plain,
  termFeedbackFailed: plain,
}) {}
