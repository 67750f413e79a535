/** A work as its page shows it. */
export interface Work {
  readonly work_id: string
  readonly title: string
  readonly author: string
  readonly summary: string
  readonly source_locale: string
  readonly serialization_status: string
  readonly category_keys: readonly string[]
  readonly chapters: readonly { readonly chapter_id: string; readonly chapter_no: number; readonly title: string }[]
}

export const works: readonly Work[] = [
  {
    work_id: 'lamp-river',
    title: '灯河夜话',
    author: '林晚',
    summary: '摆渡人每夜在灯河上载一位客人，听一段没有说完的往事。',
    source_locale: 'zh-Hans',
    serialization_status: 'completed',
    category_keys: ['fiction'],
    chapters: [{ chapter_id: 'lamp-river-1', chapter_no: 1, title: '第一章 第一位客人' }],
  },
  {
    work_id: 'night-post',
    title: 'The Night Post',
    author: 'Edmund Hale',
    summary: 'A mail train that never arrives, and the two people who sort what nobody else could deliver.',
    source_locale: 'en',
    serialization_status: 'ongoing',
    category_keys: ['fiction'],
    chapters: [{ chapter_id: 'night-post-1', chapter_no: 1, title: 'The Letter for Nobody' }],
  },
  {
    work_id: 'two-lighthouses',
    title: 'Deux phares',
    author: 'Odile Marchetti',
    summary: 'Deux gardiens, un détroit, et une conversation que le règlement interdit.',
    source_locale: 'fr',
    serialization_status: 'ongoing',
    category_keys: ['fiction'],
    chapters: [{ chapter_id: 'two-lighthouses-1', chapter_no: 1, title: 'La lampe d’en face' }],
  },
  {
    work_id: 'type-museum',
    title: 'The Museum of Set Type',
    author: 'Ines Varga',
    summary: 'Nine rooms in which the exhibits are ways of setting words.',
    source_locale: 'en',
    serialization_status: 'completed',
    category_keys: ['essay'],
    chapters: [{ chapter_id: 'type-museum-1', chapter_no: 1, title: 'The Museum of Set Type' }],
  },
  {
    work_id: 'water-seller',
    title: 'حكايات السقّاء',
    author: 'سليم الراوي',
    summary: 'سقّاءٌ يبيع الماء بالحكايات، وبئرٌ لا يعرف أحدٌ عمقها.',
    source_locale: 'ar',
    serialization_status: 'ongoing',
    category_keys: ['fiction'],
    chapters: [{ chapter_id: 'water-seller-1', chapter_no: 1, title: 'بئرٌ بلا قاع' }],
  },
  {
    work_id: 'umbrella-shop',
    title: 'ร่มริมคลอง',
    author: 'พิมพ์ดาว',
    summary: 'ช่างซ่อมร่มผู้ฟังเสียงฝนที่ร่มแต่ละคันเคยผ่านมา',
    source_locale: 'th',
    serialization_status: 'ongoing',
    category_keys: ['fiction'],
    chapters: [{ chapter_id: 'umbrella-shop-1', chapter_no: 1, title: 'ร้านซ่อมร่มริมคลอง' }],
  },
  {
    work_id: 'rain-ticket',
    title: '雨の切符',
    author: '水野灯',
    summary: '行き先の書かれていない切符を買った、十一歳の夏のはじまり。',
    source_locale: 'ja',
    serialization_status: 'ongoing',
    category_keys: ['fiction'],
    chapters: [{ chapter_id: 'rain-ticket-1', chapter_no: 1, title: '雨の切符' }],
  },
]
