import { choice } from '../../choice'
import { compact } from '../../placeholders'
import { at, format, group, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelShelfNewCollectionText extends texts('pages.shelf.newCollection', {
  entryTitle: plain,
}) {}

/** The Shelf tab: books, what is new in them, and booklists. */
export class VarnelShelfPageText extends texts('pages.shelf', {
  newCollection: group(VarnelShelfNewCollectionText),
  tab: at('tabs', choice(['shelf', 'discussion', 'booklists'])),
  loadFailed: plain,
  retry: plain,
  savedBooksEmpty: plain,
  savedBooksEmptyFiltered: plain,
  savedBookImportedBadge: at('savedBooks.importedBadge'),
  savedBookProgress: at('savedBooks.progress', format('percent')),
  savedBookProgressUnread: at('savedBooks.progressUnread'),
  savedBookProgressFinished: at('savedBooks.progressFinished'),
  savedBookSemanticLabel: at('savedBooks.itemSemanticLabel', format('title', 'author', 'progress')),
  bookFilter: at('bookFilters', choice(['all', 'hasUpdate', 'subscribed', 'imported'])),
  bookSort: at('bookSorts', choice(['recentRead', 'recentUpdate', 'progress', 'title'])),
  booklistFilter: at('booklistFilters', choice(['subscribed', 'curated'])),
  subscribedBooklistsEmpty: plain,
  findBooklists: plain,
  curatedBooklistsEmpty: plain,
  booklistCurator: format('name'),
  remindersTitle: at('reminders.title'),
  remindersClear: at('reminders.clear'),
  remindersViewAll: at('reminders.viewAll'),
  feedFilter: at(
    'feed.filters',
    choice(['all', 'updates', 'newWorks', 'collections', 'discussions', 'reviews', 'essays']),
  ),
  feedEmpty: at('feed.empty'),
  feedEmptyFiltered: at('feed.emptyFiltered'),
  feedLoadMore: at('feed.loadMore'),
  feedLoadMoreFailed: at('feed.loadMoreFailed'),
  /** Follows the name of somebody of any gender. */
  feedAction: at('feed.actions', choice(['update', 'newWork', 'booklist', 'discussion', 'review', 'essay', 'unknown'])),
  feedItemSemanticLabel: at(
    'feed.itemSemanticLabel',
    format('author', 'language', 'action', 'title', 'time', compact('likes'), compact('comments')),
  ),
  continueReading: at('actions.continueReading'),
  bookDetail: at('actions.bookDetail'),
  importAction: at('actions.import'),
  manageAction: at('actions.manage'),
  doneAction: at('actions.done'),
  manageEmptySelection: at('actions.manageEmptySelection'),
  manageSelectedCount: at('actions.manageSelectedCount', plural('count')),
  manageRemove: at('actions.manageRemove'),
  manageConfirmTitle: at('actions.manageConfirmTitle', plural('count')),
  manageConfirmMessage: at('actions.manageConfirmMessage'),
  manageDone: at('actions.manageDone'),
  unsubscribe: at('actions.unsubscribe'),
  unsubscribeConfirmTitle: at('actions.unsubscribeConfirmTitle', format('title')),
  unsubscribeConfirmMessage: at('actions.unsubscribeConfirmMessage'),
  unsubscribed: at('actions.unsubscribed'),
}) {}
