import { getStringOrEmpty, getTrimmedStringOrEmpty } from '@/core/app/json';
import type { MessageContentKind, QuotedMessage } from '@/model';
import { formatTransferAmountForPrompt } from '../money/currency';
import { formatAggregatedGiftSends, readGiftDetails } from './giftDescriptions';

type UncheckedMessageFields = Partial<Record<string, unknown>>;

function formatFieldOrFallback(value: unknown, fallback: string): string {
  if (typeof value === 'number' && Number.isFinite(value)) return String(value);
  return getTrimmedStringOrEmpty(value) || fallback;
}

function formatTransfer(
  { amount, note, status }: UncheckedMessageFields,
  currency?: string,
): string {
  const isAmount = typeof amount === 'number' && Number.isFinite(amount);
  const money = isAmount ? formatTransferAmountForPrompt(amount, currency) : '未知';
  return `（轉帳，金額：${money}，備註：${formatFieldOrFallback(note, '無備註')}，狀態：${formatFieldOrFallback(status, '未知')}）`;
}

function formatRedPacket({
  redPacketName,
  amount,
  blessing,
  status,
}: UncheckedMessageFields): string {
  const name = formatFieldOrFallback(redPacketName, '未命名');
  const blessingText = formatFieldOrFallback(blessing, '無祝福語');
  return `（紅包，名稱：${name}，金額：${formatFieldOrFallback(amount, '未知')} Pirra，祝福語：${blessingText}，狀態：${formatFieldOrFallback(status, '未知')}）`;
}

type MessageFormatter = (action: UncheckedMessageFields, currency?: string) => string;

const formatText: MessageFormatter = ({ type, content, completion }) =>
  getTrimmedStringOrEmpty(content) ||
  getTrimmedStringOrEmpty(completion) ||
  `（${getTrimmedStringOrEmpty(type) || '無法識別的訊息'}）`;

/**
 * Formats each kind of stored message. "change_status" and "ban" are no longer stored, but exist in
 * old chats.
 */
const MESSAGE_FORMATTERS_BY_KIND: Record<
  MessageContentKind | 'change_status' | 'ban',
  MessageFormatter
> = {
  sticker: ({ name }) => `[貼圖：${getTrimmedStringOrEmpty(name) || '貼圖'}]`,
  tap: ({ suffix }) => `（拍了拍對方${getStringOrEmpty(suffix)}）`,
  change_status({ status_content }) {
    const status = getTrimmedStringOrEmpty(status_content);
    return status ? `（更新狀態：${status}）` : '（更新了狀態）';
  },
  transfer: formatTransfer,
  red_packet: formatRedPacket,
  gift: (gift) => formatAggregatedGiftSends([readGiftDetails(gift)]),
  ban: () => '（封鎖了對方）',
  text: formatText,
  voice_message: formatText,
  user_image: formatText,
  user_voice: formatText,
  pat_user: formatText,
  call_record: formatText,
  recalled_message: formatText,
  group_hint: formatText,
};

const hasFormatter = (type: unknown): type is keyof typeof MESSAGE_FORMATTERS_BY_KIND =>
  typeof type === 'string' && Object.hasOwn(MESSAGE_FORMATTERS_BY_KIND, type);

/** Removes line breaks from a quoted text, and escapes the brackets that would end the quote. */
const escapeQuotedText = (text: string): string =>
  text
    .replaceAll('\\', '\\\\')
    .replace(/[\r\n]+/g, ' ')
    .replaceAll('」', '\\」')
    .replaceAll(']', '\\]')
    .trim();

function getQuotedSenderName({ role, contentUnavailable }: Partial<QuotedMessage>, sender: string) {
  if (!contentUnavailable && role === 'user') return '自己';
  if (!contentUnavailable && role === 'assistant') return '你';
  return sender === '我' ? '自己' : sender;
}

/**
 * Returns a note such as "[Quotes Noa's message: Hi]", in Chinese. The note precedes the text of
 * the message that contains the quote.
 */
function buildQuotePrefix(quote: unknown): string {
  if (typeof quote !== 'object' || quote === null) return '';
  const { senderName, previewText } = quote as Partial<QuotedMessage>;
  const sender = getStringOrEmpty(senderName).trim();
  const preview = escapeQuotedText(getStringOrEmpty(previewText));
  if (!sender || !preview) return '';
  return `[引用${getQuotedSenderName(quote, sender)}的訊息：「${preview}」]`;
}

function formatStoredMessageContent(value: unknown, currency?: string): string {
  if (value == null) return '';
  if (Array.isArray(value)) {
    return value
      .map((part) => formatStoredMessageContent(part, currency))
      .filter(Boolean)
      .join('；');
  }
  if (typeof value !== 'object') return String(value).trim();
  const action = value as UncheckedMessageFields;
  const format = hasFormatter(action.type) ? MESSAGE_FORMATTERS_BY_KIND[action.type] : formatText;
  return buildQuotePrefix(action.quotedMessage) + format(action, currency);
}

/** Formats the stored content of a message as text for a model. */
export function formatPromptHistoryContent(content: string, currency?: string): string {
  let value: unknown;
  try {
    value = JSON.parse(content);
  } catch {
    return content;
  }
  return formatStoredMessageContent(value, currency);
}
