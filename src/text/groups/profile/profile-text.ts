import { choice } from '../../choice'
import { at, counted, format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

/** The Me tab. */
export class VarnelProfilePageText extends texts('pages.profile', {
  settingsAction: at('actions.settings'),
  notificationsAction: at('actions.notifications'),
  avatarSemanticLabel: at('header.avatarSemanticLabel'),
  openHome: at('header.openHome'),
  profileLoadFailed: at('header.loadFailed'),
  retry: at('header.retry'),
  unavailable: plain,
  statLabel: at('stats', choice(['following', 'followers'])),
  statSemanticLabel: at('stats.*SemanticLabel', choice(['following', 'followers'])),
  cardTitle: at('cards.reading.title'),
  cardUnit: at('cards.reading.unit', plural()),
  readingEmpty: at('cards.reading.empty'),
  readingStreak: at('cards.reading.streak', counted('days')),
  readingStreakWithLatest: at('cards.reading.streakWithLatest', counted('days', 'title')),
  /** By the day of the week, from "1" for Monday to "7". */
  weekdayLabel: at('weekdays', choice(['1', '2', '3', '4', '5', '6', '7'])),
  entryTitle: at('entries', choice(['readingMarks', 'recentlyViewed', 'likedContent'])),
  serviceTitle: at('services', choice(['spending', 'creatorBenefits', 'feedback'])),
  revisitTitle: at('revisit.title'),
  revisitSource: at('revisit.source', format('work', 'chapter')),
  revisitSourceWorkOnly: at('revisit.sourceWorkOnly', format('work')),
}) {
  /** Under this week's count; a streak of no days counts as none known. */
  readingCaption(days: number, latestTitle: string | null): string {
    if (days < 1) return this.readingEmpty
    return latestTitle ? this.readingStreakWithLatest({ days, title: latestTitle }) : this.readingStreak({ days })
  }

  /** Where the highlight of the day comes from; null for a book without a title. */
  revisitLine(work: string, chapter: number): string | null {
    if (work.trim() === '') return null
    return chapter < 1 ? this.revisitSourceWorkOnly({ work }) : this.revisitSource({ work, chapter })
  }
}
