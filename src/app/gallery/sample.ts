/*
 * Supplies the gallery's components with texts in the current language. The table is keyed by
 * locale tag, and the hook picks one entry from it at each call. Components take the pieces they
 * need and repeat or cut them for longer and shorter cases.
 */
import { find } from '../../core/registry'
import { i18nService } from '../../text/i18n-service'

/** Texts to fill components with, in the language that the gallery shows: labels are short, sentences wrap. */
const samples = {
  'zh-Hans': {
    label: '继续阅读',
    short: '书架',
    title: '雨夜的灯塔',
    sentence: '守塔人把最后一盏灯擦亮，听见远处的船在雾里应了一声。',
    person: '林晚舟',
    words: ['全部', '连载中', '已完结', '短篇', '最近更新'],
  },
  'zh-Hant': {
    label: '繼續閱讀',
    short: '書架',
    title: '雨夜的燈塔',
    sentence: '守塔人把最後一盞燈擦亮，聽見遠處的船在霧裡應了一聲。',
    person: '林晚舟',
    words: ['全部', '連載中', '已完結', '短篇', '最近更新'],
  },
  en: {
    label: 'Continue reading',
    short: 'Shelf',
    title: 'A Lighthouse in Rain',
    sentence: 'The keeper wiped the last lamp clean and heard, far out in the fog, a ship answer.',
    person: 'Marian Holt',
    words: ['All', 'Ongoing', 'Finished', 'Short stories', 'Recently updated'],
  },
  th: {
    label: 'อ่านต่อ',
    short: 'ชั้นหนังสือ',
    title: 'ประภาคารกลางสายฝน',
    sentence: 'คนเฝ้าประภาคารเช็ดตะเกียงดวงสุดท้าย แล้วได้ยินเรือตอบกลับมาจากในหมอก',
    person: 'ปิ่น วารี',
    words: ['ทั้งหมด', 'กำลังเขียน', 'จบแล้ว', 'เรื่องสั้น', 'อัปเดตล่าสุด'],
  },
  ar: {
    label: 'متابعة القراءة',
    short: 'الرف',
    title: 'منارة تحت المطر',
    sentence: 'مسح الحارس المصباح الأخير، وسمع سفينة بعيدة تجيبه من قلب الضباب.',
    person: 'سلمى النجار',
    words: ['الكل', 'مستمر', 'مكتمل', 'قصص قصيرة', 'أحدث التحديثات'],
  },
}

/**
 * Taken from the English entry. The hook returns this type, so an entry that lacks one of its
 * fields no longer compiles.
 */
export type Sample = (typeof samples)['en']

/**
 * Tags are matched exactly: "th" finds its texts, while "ja" or "en-US" gets the Simplified
 * Chinese ones. The cast claims that the tag is a known key, which is why the fallback is still
 * needed.
 */
export const useSample = (): Sample =>
  samples[find(i18nService).localeTag.value as keyof typeof samples] ?? samples['zh-Hans']
