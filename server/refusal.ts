import type { Context } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import { isAskedInChinese, type Words, worded } from './words'

const startOver: Words = ['请重新发起此操作', 'Please start over']
const unreadable: Words = ['请求内容无法读取', 'Something went wrong. Try again.']
const invalid: Words = ['填写的内容无效', 'Something here isn’t right. Check it and try again.']
const textChanged: Words = ['这段文字已有变化，请重新选择', 'This text has changed. Select it again.']
const pictureGone: Words = ['图片不存在，请重新上传', 'This picture is gone. Upload it again.']

/** What readers see of a refusal. */
export const messages = {
  bad_request: unreadable,
  field_required: ['请填写必填内容', 'Something is still missing'],
  unauthorized: ['请先登录', 'Sign in first'],
  not_found: ['内容不存在或已被移除', 'This is gone'],
  conflict: ['内容已存在', 'This exists already'],
  forbidden: ['无法执行此操作', 'You can’t do this'],
  invalid_value: invalid,
  value_too_long: ['填写的内容过长', 'This is too long. Shorten it a little.'],
  payload_too_large: ['文件过大', 'This file is too big'],
  account_identifier_already_registered: ['该账号已被注册', 'This account exists already'],
  already_reported: ['你已举报过，正在处理', 'You’ve reported this already, and we’re looking into it'],
  invalid_credentials: ['账号或密码不正确', 'Wrong account or password'],
  invalid_refresh_token: ['登录已过期，请重新登录', 'You’ve been signed out. Sign in again.'],
  session_inactive: ['你已在此设备退出登录', 'You’ve been signed out on this device'],
  reauthentication_required: ['请重新验证身份', 'Confirm that it’s you'],
  no_active_credential: ['该账号没有设置密码', 'This account has no password'],
  account_age_restricted: ['该账号因年龄限制无法使用', 'This account can’t be used at your age'],
  verification_channel_disabled: ['暂不支持此验证方式', 'We can’t send codes this way'],
  verification_code_required: ['请输入验证码', 'Enter the code'],
  verification_code_too_frequent: ['验证码发送过于频繁，请稍后再试', 'Wait a moment before you ask for another code'],
  invalid_verification_code: ['验证码不正确或已过期', 'This code is wrong or has expired'],
  password_or_verification_code_required: ['请输入密码或验证码', 'Enter a password or a code'],
  current_password_or_verification_code_required: ['请输入当前密码或验证码', 'Enter your current password or a code'],
  terms_acceptance_required: ['请先同意用户协议', 'Agree to the terms first'],
  age_band_below_minimum: ['未达到使用本服务的最低年龄', 'You’re too young for an account'],
  guardian_consent_required: ['需要监护人同意', 'Your parent or guardian has to agree'],
  age_band_change_requires_support: ['请联系客服修改年龄', 'Our support team can change your age'],
  personalization_requires_adult: ['个性化推荐仅向成年读者提供', 'Personal picks are for readers of 18 and up'],
  personalization_notice_required: ['请先阅读个性化推荐说明', 'Read about personal picks first'],
  recommendation_tag_invalid: invalid,
  onboarding_revision_conflict: ['选项已更新，请重新选择', 'The choices have changed. Choose again.'],
  onboarding_request_invalid: invalid,
  onboarding_preference_limit_exceeded: ['选得太多了，去掉几个吧', 'That’s too many. Leave out a few.'],
  collection_discussion_not_open: ['讨论区尚未开放', 'This discussion isn’t open yet'],
  collection_discussion_closed: ['讨论区已关闭', 'This discussion is closed'],
  collection_discussion_join_required: ['请先加入讨论', 'Join the discussion first'],
  collection_discussion_threshold_not_met: [
    '书单还没有达到开放讨论的条件',
    'This booklist can’t have a discussion yet',
  ],
  collection_discussion_application_not_allowed: ['现在不能申请开放讨论', 'You can’t ask for a discussion right now'],
  personal_library_book_not_found: ['找不到这本书', 'We can’t find this book'],
  personal_library_unit_not_found: ['找不到这一章', 'We can’t find this chapter'],
  personal_library_owner_only: ['只有导入这本书的人可以这样做', 'Only the reader who imported this book can do this'],
  personal_library_comment_not_found: ['这条评论已不在了', 'This comment is gone'],
  personal_library_duplicate_book: ['这本书已在你的书架上', 'This book is on your shelf already'],
  personal_library_quota_exceeded: ['书库已满，请先删除一些书', 'Your library is full. Delete a book first.'],
  personal_library_file_invalid: ['这个文件无法导入', 'This file can’t be imported'],
  personal_library_file_too_large: ['文件过大', 'This file is too big'],
  personal_library_import_not_found: ['这次导入已失效', 'This import has expired'],
  personal_library_import_not_ready: ['文件还在处理中', 'We’re still reading this file'],
  personal_library_import_already_committed: ['这本书已经导入', 'This book has been imported already'],
  personal_library_language_unconfirmed: ['无法确定这本书的语言', 'Tell us which language this book is in'],
  personal_library_sharing_consent_required: ['请先同意分享条款', 'Agree to the terms of sharing first'],
  personal_library_share_invite_invalid: ['这个邀请码无效或已过期', 'This code is wrong or has expired'],
  personal_library_share_limit_reached: ['这本书的共读人数已满', 'No more friends can join this book'],
  personal_library_share_not_found: ['这位读者已不在其中', 'This reader has left already'],
  invalid_anchor_offset: textChanged,
  paragraph_content_hash_mismatch: textChanged,
  insufficient_coins: ['书币不足', 'You don’t have enough coins'],
  insufficient_tippable_coins: ['可用于打赏的书币不足', 'You don’t have enough coins to tip'],
  coin_spending_frozen: ['书币暂时无法使用', 'You can’t spend your coins right now'],
  coin_price_changed: ['价格已更新，请重新确认', 'The price has changed. Look again before you pay.'],
  coin_action_unavailable: ['此操作暂不可用', 'This isn’t possible here'],
  coin_idempotency_conflict: startOver,
  coin_payment_adult_required: ['购买书币需要年满 18 岁', 'You can buy coins once you’re 18'],
  coin_payment_region_required: ['请先选择付款地区', 'Choose where you pay first'],
  coin_payment_region_unsupported: ['该地区暂不支持充值', 'You can’t buy coins in this place yet'],
  payment_channel_not_allowed: ['暂不支持此支付方式', 'You can’t pay this way'],
  purchase_owner_mismatch: ['这笔购买属于另一个账号', 'This purchase belongs to another account'],
  idempotency_key_invalid: startOver,
  idempotency_key_reused: startOver,
  generation_run_not_ready: ['书单还没有准备好', 'This booklist isn’t ready yet'],
  dm_awaiting_reply: ['对方回复之后才能继续发送', 'You can write again once they reply'],
  dm_images_require_reply: ['对方回复之后才能发送图片', 'You can send pictures once they reply'],
  dm_cannot_send: ['无法向对方发送消息', 'You can’t message this person'],
  dm_text_invalid: ['消息内容无效', 'This message can’t be sent as it is'],
  dm_text_too_long: ['消息过长', 'This message is too long. Send it in parts.'],
  dm_image_invalid: ['不支持这种图片', 'This picture can’t be sent. Try another one.'],
  explain_selection_invalid: ['这段内容无法解释', 'We can’t explain this passage'],
  explain_request_not_found: ['解释已不存在', 'This explanation is gone'],
  explain_delete_forbidden: ['只能删除自己的解释', 'You can only delete your own explanations'],
  explain_feedback_invalid: invalid,
  retranslation_range_too_large: ['所选段落过多', 'Choose fewer paragraphs'],
  retranslation_range_invalid: textChanged,
  retranslation_style_invalid: invalid,
  retranslation_variant_not_found: ['这个译文已不存在', 'This translation is gone'],
  retranslation_variant_not_ready: ['译文还没有准备好', 'This translation isn’t ready yet'],
  work_already_claimed: ['该作品已被认领', 'Somebody has claimed this book already'],
  work_attribution_not_found: ['没有找到这本书的出处', 'We don’t know where this book comes from'],
  work_version_conflict: ['作品已在别处修改', 'This work was changed elsewhere'],
  work_asset_not_found: pictureGone,
  author_work_update_not_allowed: ['现在不能修改这部作品', 'You can’t change this work right now'],
  author_work_review_active: ['作品正在审核，请稍后再试', 'We’re checking this work. Try again later.'],
  trial_configuration_invalid: ['请先设置价格', 'Set a price first'],
  chapter_revision_conflict: ['章节已在别处修改', 'This chapter was changed elsewhere'],
  review_already_active: ['本章正在审核', 'We’re checking this chapter already'],
  asset_not_found: pictureGone,
  import_session_gone: ['导入已过期，请重新选择文件', 'This import has expired. Choose the file again.'],
  import_session_bound: ['这次导入属于另一部作品', 'This import belongs to another work'],
  import_chapter_changed: ['章节已更改', 'These chapters have changed'],
  rights_not_available: ['因版权原因，此内容暂时无法阅读', 'You can’t read this here, for reasons of copyright'],
  service_unavailable: ['服务暂时不可用', 'We’re having trouble right now. Try again later.'],
  internal_error: ['服务器出错了', 'Something’s wrong on our side. Try again later.'],
} satisfies Readonly<Record<string, Words>>

type RefusalCode = keyof typeof messages

interface Refused {
  readonly status: ContentfulStatusCode
  readonly code: string
  readonly params?: Readonly<Record<string, string>>
}

/** Thrown by a handler to refuse a request with a code that the client knows. */
export class Refusal extends Error implements Refused {
  constructor(
    readonly status: ContentfulStatusCode,
    readonly code: RefusalCode,
    readonly params: Readonly<Record<string, string>> = {},
  ) {
    super(code)
  }
}

/** The shape in which every refused request is answered. */
export function refuse(c: Context, { status, code, params = {} }: Refused): Response {
  const words: Readonly<Record<string, Words>> = messages
  const reason = words[params.reason_code ?? ''] ?? words[code] ?? messages.service_unavailable
  return c.json(
    {
      error: {
        code,
        message_key: `errors.${code}`,
        message: worded(c, reason),
        locale: isAskedInChinese(c) ? 'zh-Hans' : 'en',
        request_id: crypto.randomUUID(),
        params,
      },
    },
    status,
  )
}
