/*
 * Renders a gallery section with one row for each kind of cover component: book covers, avatars,
 * collection avatars and ratings. The title and person come from useSample and run through the
 * rows, so differences within a row come from size and picture source. The components take fixed
 * props and nothing here keeps state.
 */
import { VarnelAvatar } from '../../../ui/covers/varnel-avatar'
import { VarnelBookCover } from '../../../ui/covers/varnel-book-cover'
import { VarnelCollectionAvatar } from '../../../ui/covers/varnel-collection-avatar'
import { VarnelRating } from '../../../ui/covers/varnel-rating'
import { coverPicture, facePicture } from '../pictures'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

/**
 * Goes to one book cover and one avatar in the place of a real picture, so both can be seen beside
 * their versions without any picture.
 */
const missing = 'asset:assets/images/missing.png'

export default function Covers() {
  const { title, person } = useSample()
  // The third tile has no picture and leaves only its colour. As the row below slices from the
  // front, counts 0 to 2 hold pictures only, while 3 and 4 include the tile without one.
  const tiles = [0, 1, 2, 3].map((number) => ({
    imageUrl: number === 2 ? null : coverPicture(number),
    color: '#7a6f61',
  }))
  return (
    <Stack>
      <Row name="cover: picture">
        {[48, 62, 96, 120].map((width, index) => (
          <VarnelBookCover key={width} width={width} imageUrl={coverPicture(index)} title={title} />
        ))}
      </Row>
      <Row name="cover: jacket, failed picture, stock picture">
        <VarnelBookCover width={96} title={title} />
        <VarnelBookCover width={96} imageUrl={missing} title={title} />
        <VarnelBookCover width={96} />
        <VarnelBookCover width={40} height={72} />
      </Row>
      <Row name="avatar">
        {[80, 56, 40, 24, 10].map((size) => (
          <VarnelAvatar key={size} name={person} size={size} />
        ))}
        <VarnelAvatar name="👩🏽‍🚀 Ada" size={40} backgroundColor="var(--fill)" />
        <VarnelAvatar name={person} imageUrl={facePicture} size={56} semanticLabel={person} />
        <VarnelAvatar name={person} imageUrl={missing} size={40} />
      </Row>
      <Row name="collection avatar">
        {[0, 1, 2, 3, 4].map((count) => (
          <VarnelCollectionAvatar key={count} name={title} tiles={tiles.slice(0, count)} size={56} />
        ))}
        <VarnelCollectionAvatar name={title} tiles={tiles} size={32} />
        <VarnelCollectionAvatar name={title} tiles={tiles} imageUrl={coverPicture(1)} size={32} />
      </Row>
      <Row name="rating">
        <VarnelRating value={3} max={5} size={10} spacing={2} />
        <VarnelRating value={4} max={5} size={20} />
        <VarnelRating label="8.7" size={12} />
        <VarnelRating label="8.7" size={28} font="700 var(--serif-text2)" />
      </Row>
    </Stack>
  )
}
