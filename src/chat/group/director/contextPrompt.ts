import { isMemoryBlock } from './currentTurn';
import type { GroupContextMessage } from './types';

const withWords = (context: readonly GroupContextMessage[]): GroupContextMessage[] =>
  context
    .filter(({ role }) => role !== 'system')
    .map(({ role, content }) => ({ role, content: content.trim() }))
    .filter(({ content }) => content !== '');

const toItem = ({ content }: GroupContextMessage): string => `- ${content}`;

const HISTORY_NOTE = `以上只是這個群聊的長期記憶與歷史記錄，供你理解前後文；其中「名字：內容」的寫法不是輸出格式的示範。
這一輪只能輸出系統訊息中定義的 XML response。`;

/** What the group remembers and what was said before. */
export function buildGroupContextPrompt(historyContext: readonly GroupContextMessage[]): string {
  const told = withWords(historyContext);
  if (told.length === 0) return '';
  const memories = told.filter(isMemoryBlock).map(({ content }) => content);
  const said = told.filter((message) => !isMemoryBlock(message)).map(toItem);
  return [
    memories.join('\n'),
    said.length > 0 && ['【最近的群聊記錄】', ...said].join('\n'),
    HISTORY_NOTE,
  ]
    .filter(Boolean)
    .join('\n\n');
}

/** What the round has to answer. */
export function buildGroupCurrentTurnPrompt(currentTurn: readonly GroupContextMessage[]): string {
  const told = withWords(currentTurn);
  if (told.length === 0) return '';
  return [
    '<CURRENT_TURN>',
    '以下是使用者這一輪最新的訊息，也是這一輪唯一的回覆對象。請直接回應這個區塊，並顧及其中連續的每一則訊息；不要回頭接更早的話題。',
    ...told.map(toItem),
    '</CURRENT_TURN>',
  ].join('\n');
}
