import { find } from '../../../core/registry'
import { compactCount } from '../../../text/compact-count'
import { i18nService } from '../../../text/i18n-service'
import { uiTextStyle } from '../../look/design-text-style'
import type { TextDirection } from '../../look/text-style'
import { measureSingleLines } from '../layout/single-lines'
import type { TextLayout } from '../layout/text-layout'
import type { InlineBox } from '../layout/text-paragraph'

/** Room beside the count: a gap to the text, the capsule's sides, the icon and what parts it from the count. */
const besideCount = 8 + 8 + 12 + 4 + 8

/** The capsule behind a paragraph that readers have commented on. A short count has the room of two digits. */
export function measureReaderCommentBubble(
  count: number,
  direction: TextDirection,
  textScale: number,
  layout: TextLayout,
): InlineBox {
  const text = compactCount(find(i18nService).catalog.peek(), count)
  const [own, least] = measureSingleLines([text, '88'], uiTextStyle('text5', 500), direction, layout)
  return {
    width: (Math.max(own!.width, least!.width) + besideCount) * textScale,
    height: (Math.max(own!.height, 12) + 2) * textScale,
    align: 'middle',
  }
}
