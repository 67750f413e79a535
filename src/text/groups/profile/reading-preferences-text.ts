import { at, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelReadingPreferencesPageText extends texts('pages.profileReadingPreferences', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  saveFailed: plain,
  personalizationTitle: at('personalization.title'),
  personalizationSubtitle: at('personalization.subtitle'),
  likesTitle: at('likes.title'),
  likesHint: at('likes.hint'),
  likesOther: at('likes.other'),
  dislikesTitle: at('dislikes.title'),
  dislikesHint: at('dislikes.hint'),
  inferredTitle: at('inferred.title'),
  inferredHint: at('inferred.hint'),
  inferredEmpty: at('inferred.empty'),
  inferredOff: at('inferred.off'),
}) {}
