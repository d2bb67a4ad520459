import { GROUP_MEMORY_CONTEXT_TITLE } from '../memories';
import type { GroupContextMessage } from './types';

export const isMemoryBlock = ({ content }: GroupContextMessage): boolean =>
  content.trim().startsWith(GROUP_MEMORY_CONTEXT_TITLE);

/** The round answers the last messages that the user sent in a row; all else is history. */
export function splitGroupCurrentTurn(context: readonly GroupContextMessage[]): {
  historyContext: GroupContextMessage[];
  currentTurnContext: GroupContextMessage[];
} {
  const said = context.filter((message) => message.role !== 'system' && !isMemoryBlock(message));
  const end = said.findLastIndex(({ role }) => role === 'user') + 1;
  if (end === 0) return { historyContext: [...context], currentTurnContext: [] };
  const start = said.slice(0, end).findLastIndex(({ role }) => role !== 'user') + 1;
  return {
    historyContext: [
      ...context.filter((message) => message.role !== 'system' && isMemoryBlock(message)),
      ...said.slice(0, start),
      ...said.slice(end),
    ],
    currentTurnContext: said.slice(start, end),
  };
}
