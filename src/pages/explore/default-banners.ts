import { ExploreBanner, type ExploreBannerPlacement } from '../../api/explore/banners'

const landscape = (color: string, scrim: number) => ({
  type: 'image',
  colors: [color],
  image_url: 'asset:assets/images/login_scene_landscape.jpg',
  scrim,
})

const book = (name: string) => `asset:assets/onboarding/onboarding_book_${name}.png`

/** What each place shows when the server has nothing to say there, written as the server would write it. */
const defaults: Readonly<Record<ExploreBannerPlacement, readonly Readonly<Record<string, unknown>>[]>> = {
  explore_find_books: [
    {
      banner_id: 'default-find-books-1',
      title: '雨夜，读一本好书',
      subtitle: '十八种语言里的故事，用母语读',
      layout: {
        background: landscape('#2B2620', 0.38),
        text_block: { anchor: 'center_left', width_ratio: 0.66 },
        texts: [
          { role: 'eyebrow', text: 'Varnel文库', color: '#FADDC0' },
          { role: 'title', text: '雨夜，读一本好书', color: '#FFFFFF', size: 'l' },
          { role: 'subtitle', text: '十八种语言里的故事，用母语读', color: '#FFFFFFD9', max_lines: 1 },
        ],
        ribbon: { text: '编辑精选', color: 'ember', width: 'm' },
      },
    },
    {
      banner_id: 'default-find-books-2',
      title: '同一个故事，用母语读',
      subtitle: '翻过语言的墙',
      layout: {
        background: { type: 'gradient', colors: ['#1E2A44', '#3A5380'], direction: 'to_bottom_right' },
        foregrounds: [
          { image_url: book('da_right'), height_ratio: 1.05, offset_x: -0.21, offset_y: 0.34 },
          { image_url: book('zh_hans_left'), height_ratio: 1.05, offset_x: -0.05, offset_y: 0.2 },
        ],
        text_block: { anchor: 'center_left', width_ratio: 0.52 },
        texts: [
          { role: 'eyebrow', text: '翻过语言的墙', color: '#F0A972' },
          { role: 'title', text: '同一个故事，用母语读', color: '#FFFFFF', size: 'l' },
          { role: 'cta', text: '去找书', color: '#1E2A44', fill: '#FFFFFF' },
        ],
      },
    },
  ],
  explore_trending: [
    {
      banner_id: 'default-trending-1',
      title: '大家都在读什么',
      subtitle: '热榜每天更新',
      layout: {
        background: landscape('#2B2620', 0.45),
        text_block: { anchor: 'center_left', width_ratio: 0.7 },
        texts: [
          { role: 'title', text: '大家都在读什么', color: '#FFFFFF', max_lines: 1 },
          { role: 'subtitle', text: '热榜每天更新', color: '#FFFFFFD9', max_lines: 1 },
        ],
        ribbon: { text: '热榜', color: 'gold', width: 's' },
      },
    },
  ],
  explore_discussion: [
    {
      banner_id: 'default-discussion-1',
      title: '读完想聊聊？',
      subtitle: '去文集里找同好',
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
          { role: 'title', text: '读完想聊聊？', color: '#8E3F16', max_lines: 1 },
          { role: 'subtitle', text: '去文集里找同好', color: '#463E34', max_lines: 1 },
        ],
        ribbon: { text: '讨论', color: 'ember', width: 's' },
      },
    },
  ],
}

export const defaultBanners = (placement: ExploreBannerPlacement): readonly ExploreBanner[] =>
  defaults[placement].map((banner) => ExploreBanner(banner))
