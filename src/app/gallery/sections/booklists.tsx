/*
 * Shows book lists as shelf cards, rows and bare thumbnails, at several widths and heights. Two
 * sets of covers feed them, one with pictures and one without, and the cards start from one set of
 * props that single cases override. Taps do nothing here.
 */
import { VarnelBooklistShelfCard } from '../../../common/booklists/booklist-shelf-card'
import { VarnelBooklistThumbnail } from '../../../common/booklists/booklist-thumbnail'
import { VarnelCollectionRow } from '../../../common/booklists/collection-row'
import { VarnelGhost } from '../../../ui/states/varnel-ghost'
import { coverPicture } from '../pictures'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

const nothing = () => {}

export default function Booklists() {
  const { title, sentence, short, person, label } = useSample()
  // Five covers, so that slices can stand for shorter lists.
  const covers = [0, 1, 2, 3, 4].map((number) => ({ coverUrl: coverPicture(number), sourceLocale: 'en' }))
  // Without pictures there is just the language to go by, and the last one lacks even that.
  const blank = ['ja', 'fr', null].map((sourceLocale) => ({ coverUrl: null, sourceLocale }))
  // Spread first in each case, so that what follows it wins. The count is given apart from the
  // covers: the card with a single cover still says 12 books, and the one with the long name says
  // 1234 with five covers.
  const card = { title, bookCount: 12, covers, onTap: nothing }
  // The place in the list can serve as key because the cases are fixed. The ghost wraps a real
  // card with blank covers, so the placeholder follows the card's own layout.
  return (
    <Stack>
      <Row name="shelf card: plain, curator and badge with a long name, one book, none">
        {[
          card,
          { ...card, title: sentence, curator: person, badge: short, bookCount: 1234 },
          { ...card, covers: covers.slice(3, 4) },
          { ...card, covers: [], bookCount: 0 },
        ].map((props, place) => (
          <div key={place} style={{ width: '100%' }}>
            <VarnelBooklistShelfCard {...props} />
          </div>
        ))}
      </Row>
      <Row name="shelf card: narrow, wide, on its way">
        <div style={{ width: '240px' }}>
          <VarnelBooklistShelfCard {...card} />
        </div>
        <div style={{ width: '520px' }}>
          <VarnelBooklistShelfCard {...card} />
        </div>
        <div style={{ width: '100%' }}>
          <VarnelGhost>
            <VarnelBooklistShelfCard {...card} covers={blank} />
          </VarnelGhost>
        </div>
      </Row>
      <Row name="row">
        <VarnelCollectionRow title={title} covers={covers} subtitle={person} meta={label} onTap={nothing} />
        <VarnelCollectionRow title={sentence} covers={blank} subtitle={person} onTap={nothing} />
      </Row>
      <Row name="thumbnail">
        <VarnelBooklistThumbnail covers={covers} height={112} />
        <VarnelBooklistThumbnail covers={blank} height={84} />
        <VarnelBooklistThumbnail covers={covers.slice(0, 1)} height={40} />
      </Row>
    </Stack>
  )
}
