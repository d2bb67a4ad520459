import { isListOfGroupMemories } from './currentTurn';
import type { GroupContextMessage } from './types';

const getMessagesWithText = (context: readonly GroupContextMessage[]): GroupContextMessage[] =>
  context
    .filter(({ role }) => role !== 'system')
    .map(({ role, content }) => ({ role, content: content.trim() }))
    .filter(({ content }) => content !== '');

const toListItem = ({ content }: GroupContextMessage): string => `- ${content}`;

const HISTORY_NOTE = `以上只是這個群聊的長期記憶與歷史記錄，供你理解前後文；其中「名字：內容」的寫法不是輸出格式的示範。
這一輪只能輸出系統訊息中定義的 XML response。`;

/**
 * Returns the part of the prompt that contains the group's memories and the messages before this
 * round.
 */
export function buildGroupContextPrompt(historyContext: readonly GroupContextMessage[]): string {
  const messages = getMessagesWithText(historyContext);
  if (messages.length === 0) return '';
  const memories = messages.filter(isListOfGroupMemories).map(({ content }) => content);
  const historyItems = messages
    .filter((message) => !isListOfGroupMemories(message))
    .map(toListItem);
  return [
    memories.join('\n'),
    historyItems.length > 0 && ['【最近的群聊記錄】', ...historyItems].join('\n'),
    HISTORY_NOTE,
  ]
    .filter(Boolean)
    .join('\n\n');
}

/**
 * Returns the part of the prompt with the user's latest messages, to which the members have to
 * reply.
 */
export function buildGroupCurrentTurnPrompt(currentTurn: readonly GroupContextMessage[]): string {
  const messages = getMessagesWithText(currentTurn);
  if (messages.length === 0) return '';
  return [
    '<CURRENT_TURN>',
    '以下是使用者這一輪最新的訊息，也是這一輪唯一的回覆對象。請直接回應這個區塊，並顧及其中連續的每一則訊息；不要回頭接更早的話題。',
    ...messages.map(toListItem),
    '</CURRENT_TURN>',
  ].join('\n');
}
