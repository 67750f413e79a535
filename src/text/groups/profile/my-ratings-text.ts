import { decimal } from '../../decimal'
import { counted, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelMyRatingsPageText extends texts('pages.profileMyRatings', {
  title: plain,
  back: plain,
  retry: plain,
  loadFailed: plain,
  summary: counted('count'),
  empty: plain,
  emptyDescription: plain,
  ratingValue: format('value'),
  ratingUnknown: plain,
  itemSemanticLabel: format('title', 'author', 'rating'),
}) {
  rating(value: number | null): string {
    if (value === null) return this.ratingUnknown
    return this.ratingValue({ value: decimal(this.catalog.localeTag, value, 1, { isFixed: false }) })
  }
}
