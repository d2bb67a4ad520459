import { formatTransferAmountForPrompt } from '../../behaviours/currency';
import { formatAggregatedGiftSends, toPromptGift } from './giftNarration';
import { buildQuotePrefix } from './quotePrefix';

type Fields = Partial<Record<string, unknown>>;

const toWords = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

function readField(value: unknown, fallback: string): string {
  if (typeof value === 'number' && Number.isFinite(value)) return String(value);
  return toWords(value) || fallback;
}

function formatTransfer({ amount, note, status }: Fields, currency?: string): string {
  const isAmount = typeof amount === 'number' && Number.isFinite(amount);
  const money = isAmount ? formatTransferAmountForPrompt(amount, currency) : '未知';
  return `（轉帳，金額：${money}，備註：${readField(note, '無備註')}，狀態：${readField(status, '未知')}）`;
}

function formatRedPacket({ redPacketName, amount, blessing, status }: Fields): string {
  const name = readField(redPacketName, '未命名');
  const wish = readField(blessing, '無祝福語');
  return `（紅包，名稱：${name}，金額：${readField(amount, '未知')} Pirra，祝福語：${wish}，狀態：${readField(status, '未知')}）`;
}

function formatAction(action: Fields, currency?: string): string {
  const { type, content, completion, name, suffix, status_content } = action;
  switch (type) {
    case 'sticker':
      return `[貼圖：${toWords(name) || '貼圖'}]`;
    case 'tap':
      return `（拍了拍對方${typeof suffix === 'string' ? suffix : ''}）`;
    case 'change_status': {
      const status = toWords(status_content);
      return status ? `（更新狀態：${status}）` : '（更新了狀態）';
    }
    case 'transfer':
      return formatTransfer(action, currency);
    case 'red_packet':
      return formatRedPacket(action);
    case 'gift':
      return formatAggregatedGiftSends([toPromptGift(action)]);
    case 'ban':
      return '（封鎖了對方）';
    default:
      return toWords(content) || toWords(completion) || `（${toWords(type) || '無法識別的訊息'}）`;
  }
}

function formatValue(value: unknown, currency?: string): string {
  if (value == null) return '';
  if (Array.isArray(value)) {
    return value
      .map((part) => formatValue(part, currency))
      .filter(Boolean)
      .join('；');
  }
  if (typeof value !== 'object') return String(value).trim();
  const action = value as Fields;
  return buildQuotePrefix(action.quotedMessage) + formatAction(action, currency);
}

/** A stored content in the few words that a model reads. */
export function formatPromptHistoryContent(content: string, currency?: string): string {
  let value: unknown;
  try {
    value = JSON.parse(content);
  } catch {
    return content;
  }
  return formatValue(value, currency);
}
