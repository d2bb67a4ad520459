import { readContent, type LocalMessage } from '@/model';
import { formatAggregatedGiftSends, toPromptGift, type PromptGift } from './giftNarration';
import { formatPromptHistoryContent } from './formatPromptHistoryContent';

interface PromptHistoryMessage {
  role: 'user' | 'assistant';
  content: string;
}

/** A message, or the gifts that one side sent in a row. */
interface HistoryEntry extends PromptHistoryMessage {
  gifts: PromptGift[];
}

function readGift(content: string): PromptGift | null {
  const action = readContent(content);
  return action.type === 'gift' ? toPromptGift(action) : null;
}

function joinGifts(messages: readonly LocalMessage[]): HistoryEntry[] {
  const entries: HistoryEntry[] = [];
  for (const message of messages) {
    if (message.role === 'system') continue;
    const role = message.role;
    const content = message.content.trim();
    const gift = readGift(content);
    const last = entries.at(-1);
    if (gift && last && last.gifts.length > 0 && last.role === role) last.gifts.push(gift);
    else entries.push({ role, content, gifts: gift ? [gift] : [] });
  }
  return entries;
}

/** The chat as a model receives it. */
export const buildPromptHistoryMessages = (
  messages: readonly LocalMessage[],
): PromptHistoryMessage[] =>
  joinGifts(messages)
    .map(({ role, content, gifts }, i, { length }) => {
      if (gifts.length === 0) return { role, content: formatPromptHistoryContent(content) };
      // Only gifts that the role has not answered yet ask for a reaction.
      const reactionHint = role === 'user' && i === length - 1;
      return { role, content: formatAggregatedGiftSends(gifts, { reactionHint }) };
    })
    .filter(({ content }) => content !== '');

/** The chat as text, a line for each message. Narrations have no speaker. */
export const buildPromptHistoryLines = (
  messages: readonly LocalMessage[],
  roleName?: string,
): string[] =>
  buildPromptHistoryMessages(messages).map(({ role, content }) => {
    if (/^（(對方|你)/.test(content)) return `- ${content}`;
    return `- ${role === 'user' ? '使用者' : roleName || '角色'}：${content}`;
  });
