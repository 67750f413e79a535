import type { Context } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'

/** [Chinese, English], as a reader would see them. */
const messages: Readonly<Record<string, readonly [string, string]>> = {
  bad_request: ['请求内容无法读取', 'The request could not be read'],
  field_required: ['请填写必填内容', 'Something required is missing'],
  unauthorized: ['请先登录', 'Please sign in first'],
  not_found: ['内容不存在或已被移除', 'This no longer exists'],
  conflict: ['内容已存在', 'This exists already'],
  forbidden: ['无法执行此操作', 'This is not possible'],
  invalid_value: ['填写的内容无效', 'Something entered is not valid'],
  value_too_long: ['填写的内容过长', 'Something entered is too long'],
  account_identifier_already_registered: ['该账号已被注册', 'This account exists already'],
  already_reported: ['你已举报过，正在处理', 'You have reported this already'],
  invalid_credentials: ['账号或密码不正确', 'Wrong account or password'],
  invalid_refresh_token: ['登录已过期，请重新登录', 'Your session has ended, please sign in again'],
  session_inactive: ['你已在此设备退出登录', 'You have been signed out on this device'],
  reauthentication_required: ['请重新验证身份', 'Please confirm that it is you'],
  no_active_credential: ['该账号没有设置密码', 'This account has no password'],
  account_age_restricted: ['该账号因年龄限制无法使用', 'This account may not be used at your age'],
  verification_channel_disabled: ['暂不支持此验证方式', 'Codes cannot be sent this way'],
  verification_code_required: ['请输入验证码', 'Enter the code'],
  verification_code_too_frequent: ['验证码发送过于频繁，请稍后再试', 'Please wait before asking for another code'],
  invalid_verification_code: ['验证码不正确或已过期', 'This code is wrong or has expired'],
  password_or_verification_code_required: ['请输入密码或验证码', 'Enter a password or a code'],
  current_password_or_verification_code_required: ['请输入当前密码或验证码', 'Enter your password or a code'],
  terms_acceptance_required: ['请先同意用户协议', 'Please accept the terms first'],
  age_band_below_minimum: ['未达到使用本服务的最低年龄', 'You are too young for this service'],
  guardian_consent_required: ['需要监护人同意', 'A guardian has to agree'],
  age_band_change_requires_support: ['请联系客服修改年龄', 'Please ask our support to change your age'],
  personalization_requires_adult: ['个性化推荐仅向成年读者提供', 'Personal recommendations are for adults only'],
  personalization_notice_required: ['请先阅读个性化推荐说明', 'Please read the notice on recommendations first'],
  collection_discussion_not_open: ['讨论区尚未开放', 'This discussion is not open'],
  collection_discussion_closed: ['讨论区已关闭', 'This discussion is closed'],
  collection_discussion_join_required: ['请先加入讨论', 'Join the discussion first'],
  collection_discussion_threshold_not_met: ['书单还没有达到开放讨论的条件', 'This list can’t have a discussion yet'],
  collection_discussion_application_not_allowed: ['现在不能申请开放讨论', 'A discussion can’t be asked for now'],
  personal_library_book_not_found: ['找不到这本书', 'This book can’t be found'],
  personal_library_unit_not_found: ['找不到这一章', 'This chapter can’t be found'],
  personal_library_owner_only: ['只有导入这本书的人可以这样做', 'Only who imported this book can do this'],
  personal_library_comment_not_found: ['这条评论已不在了', 'This comment is gone'],
  personal_library_duplicate_book: ['这本书已在你的书架上', 'This book is on your shelf already'],
  personal_library_quota_exceeded: ['书库已满，请先删除一些书', 'There is no room for more books. Delete some first'],
  personal_library_file_invalid: ['这个文件无法导入', 'This file can’t be imported'],
  personal_library_file_too_large: ['文件过大', 'This file is too large'],
  personal_library_import_not_found: ['这次导入已失效', 'This import has expired'],
  personal_library_import_not_ready: ['文件还在处理中', 'This file is still being read'],
  personal_library_import_already_committed: ['这本书已经导入', 'This book has been imported already'],
  personal_library_language_unconfirmed: ['无法确定这本书的语言', 'The language of this book isn’t clear'],
  personal_library_sharing_consent_required: ['请先同意分享条款', 'Agree to the terms of sharing first'],
  personal_library_share_invite_invalid: ['这个分享码无效或已过期', 'This code is wrong or has expired'],
  personal_library_share_limit_reached: [
    '这本书的共读人数已满',
    'This book is shared with as many readers as it can be',
  ],
  personal_library_share_not_found: ['这位读者已不在其中', 'This reader isn’t among them any more'],
  paragraph_content_hash_mismatch: ['这一段文字已有变化，请重新选择', 'This text has changed. Select it again'],
  insufficient_coins: ['书币不足', 'You don’t have enough coins'],
  insufficient_tippable_coins: ['可用于打赏的书币不足', 'You don’t have enough coins to tip'],
  coin_spending_frozen: ['书币暂时无法使用', 'Your coins can’t be spent right now'],
  coin_price_changed: ['价格已更新，请重新确认', 'The price has changed'],
  coin_action_unavailable: ['此操作暂不可用', 'This isn’t offered here'],
  coin_idempotency_conflict: ['请重新发起此操作', 'Please start over'],
  coin_payment_adult_required: ['购买书币需要年满 18 岁', 'You have to be an adult for this'],
  payment_channel_not_allowed: ['暂不支持此支付方式', 'You can’t pay this way'],
  idempotency_key_reused: ['请重新发起此操作', 'Please start over'],
  generation_run_not_ready: ['书单还没有准备好', 'The list is not ready yet'],
  onboarding_revision_conflict: ['选项已更新，请重新选择', 'The choices have changed'],
  dm_awaiting_reply: ['对方回复之后才能继续发送', 'You can write again once they have answered'],
  dm_images_require_reply: ['对方回复之后才能发送图片', 'You can send pictures once they have answered'],
  dm_cannot_send: ['无法向对方发送消息', 'You can’t write to them'],
  dm_text_invalid: ['消息内容无效', 'This message can’t be sent'],
  dm_text_too_long: ['消息过长', 'This message is too long'],
  dm_image_invalid: ['不支持这种图片', 'This picture can’t be sent'],
  explain_selection_invalid: ['这段内容无法解释', 'This passage can’t be explained'],
  explain_request_not_found: ['解释已不存在', 'This explanation no longer exists'],
  retranslation_range_too_large: ['所选段落过多', 'Too many paragraphs at a time'],
  work_already_claimed: ['该作品已被认领', 'This work has been claimed already'],
  work_version_conflict: ['作品已在别处修改', 'This work has been changed elsewhere'],
  author_work_update_not_allowed: ['现在不能修改这部作品', 'This work can’t be changed now'],
  author_work_review_active: ['作品正在审核，请稍后再试', 'This work is being reviewed, please try again later'],
  trial_configuration_invalid: ['请先设置价格', 'Please set a price first'],
  chapter_revision_conflict: ['章节已在别处修改', 'This chapter has been changed elsewhere'],
  review_already_active: ['本章正在审核', 'This chapter is being reviewed'],
  asset_not_found: ['图片不存在，请重新上传', 'This picture is gone, please send it again'],
  import_session_gone: ['导入已过期，请重新选择文件', 'This import has expired, please choose the file again'],
  import_chapter_changed: ['章节已更改', 'These chapters have changed'],
  rights_not_available: ['因版权原因，此内容暂时无法阅读', 'This can’t be read here for reasons of copyright'],
  service_unavailable: ['服务暂时不可用', 'The service is not available right now'],
  internal_error: ['服务器出错了', 'The server made a mistake'],
}

/** Thrown by a handler to refuse a request with a code that the client knows. */
export class Refusal extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    readonly code: string,
    readonly params: Readonly<Record<string, string>> = {},
  ) {
    super(code)
  }
}

/** The shape in which every refused request is answered. */
export function refuse(c: Context, { status, code, params }: Refusal): Response {
  const isChinese = (c.req.header('x-varnel-locale') ?? 'zh').startsWith('zh')
  const [chinese, english] = messages[params.reason_code ?? code] ?? [code, code]
  return c.json(
    {
      error: {
        code,
        message_key: `errors.${code}`,
        message: isChinese ? chinese : english,
        locale: isChinese ? 'zh-Hans' : 'en',
        request_id: crypto.randomUUID(),
        params,
      },
    },
    status,
  )
}
