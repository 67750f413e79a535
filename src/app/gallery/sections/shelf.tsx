import { useMemo, useState } from 'preact/hooks'
import { VarnelShelfCover } from '../../../ui/shelf/varnel-shelf-cover'
import { VarnelWoodPlank } from '../../../ui/shelf/varnel-wood-plank'
import { VarnelWoodShelf } from '../../../ui/shelf/varnel-wood-shelf'
import { VarnelWoodShelfGrid } from '../../../ui/shelf/varnel-wood-shelf-grid'
import { VarnelWoodShelfRail } from '../../../ui/shelf/varnel-wood-shelf-rail'
import { coverPicture } from '../pictures'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

export default function Shelf() {
  const { title, sentence, label, short } = useSample()
  const [chosen, choose] = useState<string | null>('1')
  const books = useMemo(
    () =>
      Array.from({ length: 1000 }, (_, number) => ({
        id: String(number),
        title: number % 4 === 1 ? sentence : title,
        semanticLabel: title,
        coverUrl: number % 5 === 4 ? null : coverPicture(number),
        coverTitle: title,
      })),
    [title],
  )
  const few = books.slice(0, 3).map((book) => ({ ...book, subtitle: label }))
  return (
    <Stack>
      <Row name="rail">
        <div style={{ width: '100vw', marginInline: '-20px' }}>
          <VarnelWoodShelfRail books={books.slice(0, 12)} onOpen={() => {}} padding={20} keyPrefix="rail-" />
        </div>
      </Row>
      <Row name="rail without books">
        <div style={{ width: '100vw', marginInline: '-20px' }}>
          <VarnelWoodShelfRail
            books={[]}
            onOpen={() => {}}
            padding={20}
            keyPrefix="empty-"
            emptySlot={(width) => (
              <div
                style={{
                  height: `${width * 1.4}px`,
                  border: '1px dashed var(--border-strong)',
                  marginBlockEnd: '40px',
                }}
              />
            )}
          />
        </div>
      </Row>
      <Row name="shelf: badge, subtitle, choosing">
        <div style={{ width: '100%' }}>
          <VarnelWoodShelf
            index={0}
            bookWidth={108}
            books={few.map((book, place) => ({
              ...book,
              badge: place === 0 ? short : null,
              selected: place === 2 ? null : book.id === chosen,
            }))}
            showSubtitle
            onTap={choose}
            onLongPress={() => choose(null)}
            keyPrefix="shelf-"
          />
        </div>
      </Row>
      <Row name="plank">
        <div style={{ position: 'relative', width: '100%', height: '160px' }}>
          <VarnelWoodPlank surfaceTop={101} slots={[0, 1, 2].map((place) => ({ left: 40 + place * 41, width: 75 }))}>
            {[0, 1, 2].map((place) => (
              <div key={place} style={{ position: 'absolute', top: '1px', insetInlineStart: `${40 + place * 41}px` }}>
                <VarnelShelfCover width={75} coverUrl={coverPicture(place)} clipAtBase />
              </div>
            ))}
          </VarnelWoodPlank>
        </div>
      </Row>
      <Row name="grid of a thousand">
        <div style={{ width: '100%' }}>
          <VarnelWoodShelfGrid books={books} onTap={() => {}} keyPrefix="grid-" />
        </div>
      </Row>
    </Stack>
  )
}
