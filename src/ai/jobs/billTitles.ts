import { i18n, normalizeLanguageTag } from '@/core/i18n';

/** The titles of AI jobs on the user's bill. */
export const BILL_TITLE_SOLO_SEND = '单聊 - 发送消息';
export const BILL_TITLE_PRIVATE_SEND_MESSAGE = BILL_TITLE_SOLO_SEND;
export const BILL_TITLE_SOLO_RECALL = '单聊 - 撤回消息';
export const BILL_TITLE_PRIVATE_RECALL_MESSAGE = BILL_TITLE_SOLO_RECALL;
export const BILL_TITLE_GROUP_SEND_MESSAGE = '群聊 - 发送消息';
export const BILL_TITLE_GROUP_GENERATE_BRIEF = '群聊 - 生成小卡';
export const BILL_TITLE_PROMPT_EVALUATION = '测试 - Prompt 效果评测';

const GIFT_TITLE = '给角色送礼物';
const GIFT_TITLE_WITH_RECEIVER = '送礼物给 {{name}}';
const RED_PACKET_TITLE = '{{name}}给你发的红包（限时）';

/** Maps old titles, and titles of single sales channels, to the current ones. */
const TITLE_ALIASES: Readonly<Record<string, string>> = {
  发送消息: BILL_TITLE_SOLO_SEND,
  '聊天 - 发送消息': BILL_TITLE_SOLO_SEND,
  '首次充值Pirra【公众号】': '首次充值Pirra',
  '充值Pirra【公众号】': '充值Pirra',
  '购买音色卡额外赠送【公众号】': '购买音色卡额外赠送',
  '抖音/小红书内容分享奖励': '内容分享奖励',
};

const KNOWN_TITLES: ReadonlySet<string> = new Set([
  BILL_TITLE_SOLO_SEND,
  BILL_TITLE_SOLO_RECALL,
  BILL_TITLE_GROUP_SEND_MESSAGE,
  BILL_TITLE_GROUP_GENERATE_BRIEF,
  '充值',
  '首次充值Pirra',
  '充值Pirra',
  '购买音色卡额外赠送',
  '购买音色卡',
  '签到奖励',
  '邀请奖励',
  '运营活动奖励',
  '限时福利奖励',
  '新用户奖励',
  '催一催活动奖励',
  '注册奖励',
  '内容分享奖励',
  '系统赠送',
  '充值活动赠送',
  '购买商品获得',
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
  '购买商品消耗',
  GIFT_TITLE,
  '查看角色撤回消息',
  '邀请异常(存在重复注册或第三方渠道刷邀请)',
  '限时余额过期',
  '退款',
  '充值活动退款',
  '系统补偿',
]);

type Translate = (key: string, values?: Record<string, string>) => string;

/** Matches an amount. Some titles of gifts contain the amount instead of the receiver's name. */
const AMOUNT_PATTERN = /^\d+(\.\d+)?\s*pirra$/i;

function parseGiftBillTitle(title: string): { name: string } | null {
  const match = /^给角色送礼物(?:\s*-\s*(.*))?$/s.exec(title) ?? /^送礼物给\s*(.+)$/s.exec(title);
  if (!match) return null;
  const name = match[1]?.trim() ?? '';
  return { name: AMOUNT_PATTERN.test(name) ? '' : name };
}

const STANDALONE_TITLE_PATTERN = /^(语音预览|通话开场|人物小卡)(?:\s*-.*)?$/s;
const MEDIA_TITLE_PATTERN = /^(聊天|群聊|单聊)\s*-\s*(语音消息|图片解析)$/;
const AUTOMATIC_TITLE_PATTERN =
  /^(角色主动聊天|自动总结对话)(?:\s*-\s*(发送消息|语音消息|图片解析))?$/;

/** Returns the current form of a title, since the backend returns several forms. */
export function normalizeBillTitle(title: string): string {
  if (Object.hasOwn(TITLE_ALIASES, title)) return TITLE_ALIASES[title]!;
  const standalone = STANDALONE_TITLE_PATTERN.exec(title);
  if (standalone) return standalone[1]!;
  const gift = parseGiftBillTitle(title);
  if (gift) return gift.name ? `${GIFT_TITLE}-${gift.name}` : GIFT_TITLE;
  const parts = MEDIA_TITLE_PATTERN.exec(title) ?? AUTOMATIC_TITLE_PATTERN.exec(title);
  return parts ? parts.slice(1).filter(Boolean).join('-') : title;
}

/** Translates a title from a bill. */
export function translateBillTitle(title: string, t: Translate): string {
  const sender = /^(.+)给你发的红包（限时）$/s.exec(title);
  if (sender) return t(RED_PACKET_TITLE, { name: sender[1]! });
  const gift = parseGiftBillTitle(title);
  if (gift) return gift.name ? t(GIFT_TITLE_WITH_RECEIVER, { name: gift.name }) : t(GIFT_TITLE);
  const currentTitle = normalizeBillTitle(title);
  return KNOWN_TITLES.has(currentTitle) ? t(currentTitle) : currentTitle;
}

/** Translates a title for the backend, which stores titles in Traditional Chinese or English. */
export function toRequestBillTitle(title: string): string {
  if (!title) return title;
  const language = normalizeLanguageTag(i18n.language) === 'zh-TW' ? 'zh-TW' : 'en';
  return translateBillTitle(title, i18n.getFixedT(language));
}
