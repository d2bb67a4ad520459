import { i18n, normalizeLanguageTag } from '@/core/i18n';

/*
 * The titles of the entries on the user's bill. Each title is a Chinese text that also serves as
 * its translation key. The app sends a title with each AI job, and the server adds titles of its
 * own, for example for purchases. Old bill entries may contain earlier versions of a title.
 */

/** "Private chat - Send message". */
export const BILL_TITLE_SOLO_SEND = '单聊 - 发送消息';
/** "Private chat - Recall message". */
export const BILL_TITLE_SOLO_RECALL = '单聊 - 撤回消息';
/** "Group chat - Send message". */
export const BILL_TITLE_GROUP_SEND_MESSAGE = '群聊 - 发送消息';
/** "Group chat - Generate brief card". */
export const BILL_TITLE_GROUP_GENERATE_BRIEF = '群聊 - 生成小卡';
/** "Test - Evaluation of prompts". Always in Chinese, because only developers see this title. */
export const BILL_TITLE_PROMPT_EVALUATION = '测试 - Prompt 效果评测';

// Older names of two titles above, kept for compatibility.
export const BILL_TITLE_PRIVATE_SEND_MESSAGE = BILL_TITLE_SOLO_SEND;
export const BILL_TITLE_PRIVATE_RECALL_MESSAGE = BILL_TITLE_SOLO_RECALL;

/** "Gift to character". */
const GIFT_BILL_TITLE = '给角色送礼物';
/** "Gift to {{name}}". */
const GIFT_BILL_TITLE_WITH_RECEIVER = '送礼物给 {{name}}';
/** "Limited-time red packet from {{name}}". */
const RED_PACKET_BILL_TITLE = '{{name}}给你发的红包（限时）';

/**
 * For each old bill title, the current title with the same meaning. The app replaces old titles,
 * because it has no translations for them.
 */
const CURRENT_TITLES_BY_OLD_TITLE: ReadonlyMap<string, string> = new Map(
  Object.entries({
    发送消息: BILL_TITLE_SOLO_SEND,
    '聊天 - 发送消息': BILL_TITLE_SOLO_SEND,
    '首次充值Pirra【公众号】': '首次充值Pirra',
    '充值Pirra【公众号】': '充值Pirra',
    '购买音色卡额外赠送【公众号】': '购买音色卡额外赠送',
    '抖音/小红书内容分享奖励': '内容分享奖励',
  }),
);

/**
 * The titles that the app can translate as they are. `translateBillTitle` also translates titles
 * that contain a role's name.
 */
const BILL_TITLES_WITH_TRANSLATION: ReadonlySet<string> = new Set([
  // AI jobs
  BILL_TITLE_SOLO_SEND,
  BILL_TITLE_SOLO_RECALL,
  BILL_TITLE_GROUP_SEND_MESSAGE,
  BILL_TITLE_GROUP_GENERATE_BRIEF,
  '聊天-语音消息',
  '群聊-语音消息',
  '单聊-语音消息',
  '聊天-图片解析',
  '群聊-图片解析',
  '单聊-图片解析',
  '角色主动聊天',
  '角色主动聊天-发送消息',
  '角色主动聊天-语音消息',
  '角色主动聊天-图片解析',
  '自动总结对话',
  '自动总结对话-发送消息',
  '自动总结对话-语音消息',
  '自动总结对话-图片解析',
  '语音预览',
  '通话开场',
  '人物小卡',
  '角色礼物心声回复',
  // Purchases
  '充值',
  '首次充值Pirra',
  '充值Pirra',
  '购买音色卡额外赠送',
  '购买音色卡',
  '充值活动赠送',
  '购买商品获得',
  '购买商品消耗',
  GIFT_BILL_TITLE,
  '查看角色撤回消息',
  // Rewards
  '签到奖励',
  '邀请奖励',
  '运营活动奖励',
  '限时福利奖励',
  '新用户奖励',
  '催一催活动奖励',
  '注册奖励',
  '内容分享奖励',
  '系统赠送',
  // Refunds and corrections
  '邀请异常(存在重复注册或第三方渠道刷邀请)',
  '限时余额过期',
  '退款',
  '充值活动退款',
  '系统补偿',
]);

type TranslateFunction = (key: string, values?: Record<string, string>) => string;

const GIFT_BILL_TITLE_PATTERN = /^给角色送礼物(?:\s*-\s*(.*))?$/s;
const GIFT_BILL_TITLE_WITH_NAME_PATTERN = /^送礼物给\s*(.+)$/s;
const PIRRA_PRICE_PATTERN = /^\d+(\.\d+)?\s*pirra$/i;
const RED_PACKET_BILL_TITLE_PATTERN = /^(.+)给你发的红包（限时）$/s;

/** Parses the bill title of a gift to a role. Returns undefined for all other titles. */
function parseGiftBillTitle(title: string): { receiverName?: string } | undefined {
  const match =
    GIFT_BILL_TITLE_PATTERN.exec(title) ?? GIFT_BILL_TITLE_WITH_NAME_PATTERN.exec(title);
  if (!match) return undefined;
  const receiverName = match[1]?.trim();
  // Some gift titles contain the price, such as "10 Pirra", in place of the receiver's name. Do not
  // return the price as a name.
  const hasName = receiverName && !PIRRA_PRICE_PATTERN.test(receiverName);
  return hasName ? { receiverName } : {};
}

/** Matches a title that may be followed by details, such as "通话开场 - 小明" (call opening). */
const TITLE_WITH_DETAILS_PATTERN = /^(语音预览|通话开场|人物小卡)(?:\s*-.*)?$/s;
// Matches titles that combine a feature, such as "群聊" (group chat), with a kind of message, such as
// "语音消息" (voice message).
const CHAT_BILL_TITLE_PATTERN = /^(聊天|群聊|单聊)\s*-\s*(语音消息|图片解析)$/;
const BACKGROUND_AI_BILL_TITLE_PATTERN =
  /^(角色主动聊天|自动总结对话)(?:\s*-\s*(发送消息|语音消息|图片解析))?$/;

/** Converts an outdated bill title to the current one. Returns unknown titles unchanged. */
export function normalizeBillTitle(title: string): string {
  const currentTitle = CURRENT_TITLES_BY_OLD_TITLE.get(title);
  if (currentTitle) return currentTitle;

  const titleWithoutDetails = TITLE_WITH_DETAILS_PATTERN.exec(title)?.[1];
  if (titleWithoutDetails) return titleWithoutDetails;

  const gift = parseGiftBillTitle(title);
  if (gift) return gift.receiverName ? `${GIFT_BILL_TITLE}-${gift.receiverName}` : GIFT_BILL_TITLE;

  const match = CHAT_BILL_TITLE_PATTERN.exec(title) ?? BACKGROUND_AI_BILL_TITLE_PATTERN.exec(title);
  if (!match) return title;
  const [, feature, messageKind] = match;
  return messageKind ? `${feature}-${messageKind}` : feature!;
}

/** Translates a title from a bill. Returns the title unchanged if there is no translation. */
export function translateBillTitle(title: string, t: TranslateFunction): string {
  const senderName = RED_PACKET_BILL_TITLE_PATTERN.exec(title)?.[1];
  if (senderName) return t(RED_PACKET_BILL_TITLE, { name: senderName });

  const gift = parseGiftBillTitle(title);
  if (gift?.receiverName) return t(GIFT_BILL_TITLE_WITH_RECEIVER, { name: gift.receiverName });

  const currentTitle = normalizeBillTitle(title);
  return BILL_TITLES_WITH_TRANSLATION.has(currentTitle) ? t(currentTitle) : currentTitle;
}

/**
 * Translates the title of a new AI job. The server stores titles only in Traditional Chinese or
 * English, so other languages get the English title.
 */
export function toRequestBillTitle(title: string): string {
  if (!title) return title;
  const language = normalizeLanguageTag(i18n.language) === 'zh-TW' ? 'zh-TW' : 'en';
  return translateBillTitle(title, i18n.getFixedT(language));
}
