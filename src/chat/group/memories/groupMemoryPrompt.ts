import type { AiMessage } from '@/ai';
import type { ChatGroup } from '@/model';

/** The director's request tells the memories from the history by this first line. */
export const GROUP_MEMORY_CONTEXT_TITLE = '【群聊長期記憶】';

const MAX_TOLD = 10;

export const normalizeGroupMemoryList = (list: readonly string[] = []): string[] =>
  list.map((text) => text.trim()).filter(Boolean);

/** What the group remembers, as the first message of a round's context; none when it is nothing. */
export function buildGroupMemoryContext({
  memorySyncEnabled,
  memoryExtraction,
}: Pick<ChatGroup, 'memorySyncEnabled' | 'memoryExtraction'>): AiMessage[] {
  const memories = normalizeGroupMemoryList(memoryExtraction?.groupMemoryList);
  if (!memorySyncEnabled || memories.length === 0) return [];
  const told = memories.slice(0, MAX_TOLD).map((memory) => `- ${memory}`);
  return [{ role: 'user', content: [GROUP_MEMORY_CONTEXT_TITLE, ...told].join('\n') }];
}
