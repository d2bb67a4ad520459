import { toText } from '@/core/app/json';
import type { QuotedMessage } from '@/model';

/** Keeps a quoted text on one line and inside its brackets. */
const escapePreview = (text: string): string =>
  text
    .replaceAll('\\', '\\\\')
    .replace(/[\r\n]+/g, ' ')
    .replaceAll('」', '\\」')
    .replaceAll(']', '\\]')
    .trim();

function nameQuotedParty({ role, contentUnavailable }: Partial<QuotedMessage>, sender: string) {
  if (!contentUnavailable && role === 'user') return '自己';
  if (!contentUnavailable && role === 'assistant') return '你';
  return sender === '我' ? '自己' : sender;
}

/** Says in front of a message which one it answers. */
export function buildQuotePrefix(quote: unknown): string {
  if (typeof quote !== 'object' || quote === null) return '';
  const { senderName, previewText } = quote as Partial<QuotedMessage>;
  const sender = toText(senderName).trim();
  const preview = escapePreview(toText(previewText));
  if (!sender || !preview) return '';
  return `[引用${nameQuotedParty(quote, sender)}的訊息：「${preview}」]`;
}
