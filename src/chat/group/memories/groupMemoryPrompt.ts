import type { AiRequestMessage } from '@/ai';
import type { ChatGroup } from '@/model';

/**
 * The heading of the group's memories in the prompt ("long-term memories of the group"). Without
 * this heading, the model could mistake the memories for chat messages.
 */
export const GROUP_MEMORY_CONTEXT_TITLE = '【群聊長期記憶】';

const MAX_PROMPT_MEMORIES = 10;

export const normalizeGroupMemoryList = (list: readonly string[] = []): string[] =>
  list.map((text) => text.trim()).filter(Boolean);

/**
 * Returns a list with one message, which contains the group's memories for the model. The list is
 * empty if the group has no memories or does not use them.
 */
export function buildGroupMemoryContext({
  memorySyncEnabled,
  memoryExtraction,
}: Pick<ChatGroup, 'memorySyncEnabled' | 'memoryExtraction'>): AiRequestMessage[] {
  const memories = normalizeGroupMemoryList(memoryExtraction?.groupMemoryList);
  if (!memorySyncEnabled || memories.length === 0) return [];
  const listItems = memories.slice(0, MAX_PROMPT_MEMORIES).map((memory) => `- ${memory}`);
  return [{ role: 'user', content: [GROUP_MEMORY_CONTEXT_TITLE, ...listItems].join('\n') }];
}
