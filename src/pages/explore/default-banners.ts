import { ExploreBanner, type ExploreBannerPlacement } from '../../api/explore/banners'
import { VarnelExploreBannerText, VarnelExplorePageText } from '../../text/groups/explore/explore-text'
import { textNow } from '../../text/use-text'

const landscape = (color: string, scrim: number) => ({
  type: 'image',
  colors: [color],
  image_url: 'asset:assets/images/login_scene_landscape.jpg',
  scrim,
})

const book = (name: string) => `asset:assets/onboarding/onboarding_book_${name}.png`

/** What each place shows when the server has nothing to say there, written as the server would write it. */
const defaultsIn = (
  text: VarnelExploreBannerText,
  discussion: string,
): Readonly<Record<ExploreBannerPlacement, readonly Readonly<Record<string, unknown>>[]>> => ({
  explore_find_books: [
    {
      banner_id: 'default-find-books-1',
      title: text.rainTitle,
      subtitle: text.rainSubtitle,
      layout: {
        background: landscape('#2B2620', 0.38),
        text_block: { anchor: 'center_left', width_ratio: 0.66 },
        texts: [
          { role: 'eyebrow', text: text.library, color: '#FADDC0' },
          { role: 'title', text: text.rainTitle, color: '#FFFFFF', size: 'l' },
          { role: 'subtitle', text: text.rainSubtitle, color: '#FFFFFFD9', max_lines: 1 },
        ],
        ribbon: { text: text.pick, color: 'ember', width: 'm' },
      },
    },
    {
      banner_id: 'default-find-books-2',
      title: text.storyTitle,
      subtitle: text.wall,
      layout: {
        background: { type: 'gradient', colors: ['#1E2A44', '#3A5380'], direction: 'to_bottom_right' },
        foregrounds: [
          { image_url: book('da_right'), height_ratio: 1.05, offset_x: -0.21, offset_y: 0.34 },
          { image_url: book('zh_hans_left'), height_ratio: 1.05, offset_x: -0.05, offset_y: 0.2 },
        ],
        text_block: { anchor: 'center_left', width_ratio: 0.42 },
        texts: [
          { role: 'eyebrow', text: text.wall, color: '#F0A972' },
          { role: 'title', text: text.storyTitle, color: '#FFFFFF', size: 'm' },
          { role: 'cta', text: text.cta, color: '#1E2A44', fill: '#FFFFFF' },
        ],
      },
    },
  ],
  explore_trending: [
    {
      banner_id: 'default-trending-1',
      title: text.readingTitle,
      subtitle: text.readingSubtitle,
      layout: {
        background: landscape('#2B2620', 0.45),
        text_block: { anchor: 'center_left', width_ratio: 0.7 },
        texts: [
          { role: 'title', text: text.readingTitle, color: '#FFFFFF', max_lines: 1 },
          { role: 'subtitle', text: text.readingSubtitle, color: '#FFFFFFD9', max_lines: 1 },
        ],
        ribbon: { text: text.hot, color: 'gold', width: 'm' },
      },
    },
  ],
  explore_discussion: [
    {
      banner_id: 'default-discussion-1',
      title: text.talkTitle,
      subtitle: text.talkSubtitle,
      layout: {
        background: { type: 'gradient', colors: ['#FADDC0', '#F0A972'], direction: 'to_right' },
        foregrounds: [
          {
            image_url: book('zh_hans_left'),
            anchor: 'center_right',
            height_ratio: 1.2,
            offset_x: -0.16,
            offset_y: 0.22,
          },
        ],
        text_block: { anchor: 'center_left', width_ratio: 0.6 },
        texts: [
          { role: 'title', text: text.talkTitle, color: '#8E3F16', max_lines: 1 },
          { role: 'subtitle', text: text.talkSubtitle, color: '#463E34', max_lines: 1 },
        ],
        ribbon: { text: discussion, color: 'ember', width: 'm' },
      },
    },
  ],
})

/** In the language of the interface at this moment. */
export function defaultBanners(placement: ExploreBannerPlacement): readonly ExploreBanner[] {
  const banners = defaultsIn(textNow(VarnelExploreBannerText), textNow(VarnelExplorePageText).discussionTab)
  return banners[placement].map((banner) => ExploreBanner(banner))
}
