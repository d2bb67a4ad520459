import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import type { Contact, MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { getNextClientMemoryTs, truncateMemoryContent } from '@/roles/memories';
import { createChatMemory } from '@/roles/memorySync';

export type NewMemory = MemoryItem & { clientMemoryId: string; clientMemoryTs: number };

/**
 * Creates a memory with a later timestamp than all `knownMemories`, even if the device's clock is
 * slow. Shortens the text to the maximum length.
 */
export const createMemory = (content: string, knownMemories: readonly MemoryItem[]): NewMemory => ({
  content: truncateMemoryContent(content),
  clientMemoryId: createId(),
  clientMemoryTs: getNextClientMemoryTs(knownMemories),
});

/**
 * Sends a new memory to the server. Resolves to the memory with the fields that the server has set,
 * or to undefined if the role has no conversation on the server. Rejects if the request fails.
 */
export async function sendNewMemory(
  memory: NewMemory,
  { cid, serverId }: Contact,
): Promise<MemoryItem | undefined> {
  if (!cid || !serverId) return undefined;
  const created = await createChatMemory(
    { ...memory, cid, memberId: serverId },
    WITHOUT_ERROR_TOASTS,
  );
  return {
    ...memory,
    id: created.id,
    clientMemoryId: created.clientMemoryId || memory.clientMemoryId,
    clientMemoryTs: created.clientMemoryTs || memory.clientMemoryTs,
  };
}
