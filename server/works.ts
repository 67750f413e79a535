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
]
