/** The server's decision on who may read a text, shared by works, cards, chapters and trials. */
export const ReaderAccessStatus = {
  publicFree: 'public_free',
  freeWindow: 'free_window',
  entitled: 'entitled',
  subscription: 'subscription',
  trial: 'trial',
  adChapterUnlock: 'ad_chapter_unlock',
  creditChapterUnlock: 'credit_chapter_unlock',
  entitlementRequired: 'entitlement_required',
  unknown: '',
} as const
export type ReaderAccessStatus = (typeof ReaderAccessStatus)[keyof typeof ReaderAccessStatus]
