import { counted, format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** Making a booklist, and changing one. */
export class VarnelCollectionManagePageText extends texts('pages.shelfCollectionManage', {
  title: plain,
  titleNew: plain,
  titleEdit: plain,
  back: plain,
  retry: plain,
  editLoadFailed: plain,
  fieldTitle: plain,
  titleHint: plain,
  fieldDescription: plain,
  descriptionHint: plain,
  fieldBooks: plain,
  booksCount: counted('count'),
  booksEmpty: plain,
  pickBooks: plain,
  pickerTitle: plain,
  pickerSelected: format('count'),
  bookSemanticLabel: format('title', 'author'),
  shelfEmpty: plain,
  shelfLoadFailed: plain,
  moveUp: plain,
  moveDown: plain,
  create: plain,
  createFailed: plain,
  save: plain,
  saving: plain,
  saved: plain,
  saveFailed: plain,
}) {}
