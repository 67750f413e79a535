import { format, plain, plural } from '../../text-kinds'
import { texts } from '../../texts'

export class VarnelReaderSearchText extends texts('reader.search', {
  title: plain,
  inputHint: plain,
  clearInput: plain,
  prompt: plain,
  scopeSource: plain,
  scopeTranslated: plain,
  chapterTitle: format('chapter', 'title'),
  titleMatchTag: plain,
  count: plural('count'),
  countTruncated: plural('count'),
  empty: plain,
  loadFailed: plain,
  retry: plain,
}) {}
