/*
 * Shows the banner canvas in four rows that differ in layout or height. One full layout is the
 * base, and two more are spread from it with just the differing parts replaced. Each row draws the
 * canvas in a clipped box and the ribbon next to it.
 */
import type { ExploreBannerLayout } from '../../../api/explore/banner-layout'
import { BannerRibbon, VarnelBannerCanvas } from '../../../ui/banner/varnel-banner-canvas'
import { RibbonCorner } from '../../../ui/banner/varnel-corner-ribbon'
import { coverPicture, widePicture } from '../pictures'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

export default function Banner() {
  const { label, short, title, sentence } = useSample()
  // The base has two covers of different height that overlap on one side and a text block on the
  // other, with one text for each of four roles. The first and third rows share it, at heights of
  // 180 and 90.
  const layout: ExploreBannerLayout = {
    background: { type: 'gradient', colors: ['#2b2620', '#8e3f16'], beginX: -1, beginY: -1, imageUrl: null, scrim: 0 },
    foregrounds: [
      { imageUrl: coverPicture(0), anchor: { x: 1, y: 1 }, heightRatio: 0.9, offsetX: -0.18, offsetY: 0.1 },
      { imageUrl: coverPicture(3), anchor: { x: 1, y: 1 }, heightRatio: 0.75, offsetX: -0.04, offsetY: 0.12 },
    ],
    textBlock: { anchor: { x: -1, y: 0 }, widthRatio: 0.6, align: 'start' },
    texts: [
      { role: 'eyebrow', text: short, color: '#f0a972', size: 'm', maxLines: 1, fill: null },
      { role: 'title', text: title, color: '#fbf7f0', size: 'l', maxLines: 2, fill: null },
      { role: 'subtitle', text: sentence, color: '#fbf7f0cc', size: 'm', maxLines: 2, fill: null },
      { role: 'cta', text: label, color: '#fbf7f0', size: 'm', maxLines: 1, fill: '#b05424' },
    ],
    ribbon: { text: short, style: 'gold', color: null, textColor: null, width: 'm' },
  }
  // The spread is shallow, so the background is spread once more to keep its other fields. The
  // texts are still those of the base, but the covers are gone and the block spans the full width.
  // The ribbon gets a colour of its own in place of a named style.
  const photo: ExploreBannerLayout = {
    ...layout,
    background: { ...layout.background, type: 'image', colors: [], imageUrl: widePicture, scrim: 0.35 },
    foregrounds: [],
    textBlock: { anchor: { x: 0, y: 1 }, widthRatio: 1, align: 'center' },
    ribbon: { text: title, style: null, color: '#fbe3c8', textColor: null, width: 's' },
  }
  // Type and address change while the gradient's colours stay in the object. This is the row for
  // the fallback, a paragraph with the title.
  const broken: ExploreBannerLayout = {
    ...layout,
    background: { ...layout.background, type: 'image', imageUrl: 'asset:assets/../../secret.png' },
  }
  // The ribbon stands outside the box with hidden overflow, so its rounded corners don't cut it.
  // The banner width passed to it has to agree with the 350px of the frame. The ribbon is asserted
  // to be there, so a layout added to this list needs one.
  return (
    <Stack>
      {[
        { name: 'gradient with covers', layout, height: 180 },
        { name: 'picture under a veil', layout: photo, height: 180 },
        { name: 'too low for its texts', layout, height: 90 },
        { name: 'unknown picture: fallback', layout: broken, height: 60 },
      ].map(({ name, layout, height }) => (
        <Row key={name} name={name}>
          <div style={{ position: 'relative', width: '350px', height: `${height}px` }}>
            <div style={{ height: '100%', overflow: 'hidden', borderRadius: '20px' }}>
              <VarnelBannerCanvas layout={layout} fallback={<p style={{ padding: '20px' }}>{title}</p>} />
            </div>
            <RibbonCorner>
              <BannerRibbon ribbon={layout.ribbon!} bannerWidth={350} />
            </RibbonCorner>
          </div>
        </Row>
      ))}
    </Stack>
  )
}
