import { GROUP_MEMORY_CONTEXT_TITLE } from '../memories';
import type { GroupContextMessage } from './types';

export const isListOfGroupMemories = ({ content }: GroupContextMessage): boolean =>
  content.trim().startsWith(GROUP_MEMORY_CONTEXT_TITLE);

/**
 * Splits the messages into two lists: the user's latest messages, to which the members have to
 * reply, and the history before them.
 */
export function splitGroupCurrentTurn(context: readonly GroupContextMessage[]): {
  historyContext: GroupContextMessage[];
  currentTurnContext: GroupContextMessage[];
} {
  const chatMessages = context.filter(
    (message) => message.role !== 'system' && !isListOfGroupMemories(message),
  );
  const end = chatMessages.findLastIndex(({ role }) => role === 'user') + 1;
  if (end === 0) return { historyContext: [...context], currentTurnContext: [] };
  const start = chatMessages.slice(0, end).findLastIndex(({ role }) => role !== 'user') + 1;
  return {
    historyContext: [
      ...context.filter((message) => message.role !== 'system' && isListOfGroupMemories(message)),
      ...chatMessages.slice(0, start),
      ...chatMessages.slice(end),
    ],
    currentTurnContext: chatMessages.slice(start, end),
  };
}
