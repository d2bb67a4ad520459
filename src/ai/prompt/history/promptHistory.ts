import { parseMessageContent, type LocalMessage } from '@/model';
import { formatAggregatedGiftSends, readGiftDetails, type GiftDetails } from './giftDescriptions';
import { formatPromptHistoryContent } from './formatPromptHistoryContent';

interface PromptHistoryMessage {
  role: 'user' | 'assistant';
  content: string;
}

/** A message, or several consecutive gifts from the same sender. */
interface HistoryEntry extends PromptHistoryMessage {
  gifts: GiftDetails[];
}

function parseGiftDetails(content: string): GiftDetails | null {
  const action = parseMessageContent(content);
  return action.type === 'gift' ? readGiftDetails(action) : null;
}

function combineConsecutiveGifts(messages: readonly LocalMessage[]): HistoryEntry[] {
  const entries: HistoryEntry[] = [];
  for (const message of messages) {
    if (message.role === 'system') continue;
    const role = message.role;
    const content = message.content.trim();
    const gift = parseGiftDetails(content);
    const last = entries.at(-1);
    if (gift && last && last.gifts.length > 0 && last.role === role) last.gifts.push(gift);
    else entries.push({ role, content, gifts: gift ? [gift] : [] });
  }
  return entries;
}

/** Converts the chat history to messages for a model. Several gifts in a row become one message. */
export const buildPromptHistoryMessages = (
  messages: readonly LocalMessage[],
): PromptHistoryMessage[] =>
  combineConsecutiveGifts(messages)
    .map(({ role, content, gifts }, i, { length }) => {
      if (gifts.length === 0) return { role, content: formatPromptHistoryContent(content) };
      // If the gifts are the last entry, the role has not replied to them yet, so ask for a
      // reaction.
      const reactionHint = role === 'user' && i === length - 1;
      return { role, content: formatAggregatedGiftSends(gifts, { reactionHint }) };
    })
    .filter(({ content }) => content !== '');

/**
 * Returns the chat history as lines of text. Each line names the speaker, unless the message begins
 * with "（對方" ("the other person") or "（你" ("you"). Such messages count as descriptions of events.
 */
export const buildPromptHistoryLines = (
  messages: readonly LocalMessage[],
  roleName?: string,
): string[] =>
  buildPromptHistoryMessages(messages).map(({ role, content }) => {
    if (/^（(對方|你)/.test(content)) return `- ${content}`;
    return `- ${role === 'user' ? '使用者' : roleName || '角色'}：${content}`;
  });
