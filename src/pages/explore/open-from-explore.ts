import type { ExploreBanner } from '../../api/explore/banners'
import { BooklistDetailArgs } from '../../common/route-arguments/booklist-routes'
import type { KnownWork } from '../../common/route-arguments/works-routes'
import { BookDetailPresenter } from '../../common/works/book-detail-presenter'
import { Behavior } from '../../core/behavior'
import { navigator } from '../../navigation/navigator'
import { ignoreFailure } from '../../platform/failure'
import { openLink } from '../../platform/open-link'

// Where the sections of the explore tab lead.

export function openWork(workId: string, known?: KnownWork): void {
  if (workId !== '') void BookDetailPresenter.openPage(workId, known)
}

export function openCollection(collectionId: string, place?: BooklistDetailArgs['place']): void {
  if (collectionId !== '') void navigator.push('/booklist-detail', new BooklistDetailArgs(collectionId, place))
}

/** A tap that leads from the tab itself, told by where it leads. */
export const reportEntry = (
  targetType: 'collection' | 'ranking' | 'link' | 'category',
  targetKey: string,
  position?: number,
): void => Behavior.cardClick('explore', targetType, { targetKey, position })

export function openPublicBooklists(): void {
  reportEntry('link', 'booklists')
  void navigator.push('/explore/booklists')
}

export function openBanner({ id, target }: ExploreBanner): void {
  if (!target) return
  Behavior.cardClick('explore_banner', target.type === 'url' ? 'link' : target.type, { targetKey: id })
  if (target.type === 'url') openLink(target.url).catch(ignoreFailure)
  else if (target.type === 'work') openWork(target.id)
  else openCollection(target.id)
}
