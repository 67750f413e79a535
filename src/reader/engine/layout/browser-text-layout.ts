import { measuringHost } from '../../../ui/layout/measuring-host'
import { BrowserText } from './browser-text'
import { fontSamples } from './font-room'
import type { TextLayout } from './text-layout'

/** Lets the browser itself break the lines, with the very elements that will be drawn. */
export const browserTextLayout: TextLayout = {
  layOut(paragraphs) {
    const texts = paragraphs.map((paragraph) => new BrowserText(paragraph))
    const batch = document.createElement('div')
    batch.append(...texts.map((text) => text.element), ...fontSamples(paragraphs))
    measuringHost().append(batch)
    return { texts, release: () => batch.remove() }
  },
}
