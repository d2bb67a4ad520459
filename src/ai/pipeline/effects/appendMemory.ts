import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import type { Contact, MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import {
  getNextClientMemoryTs,
  normalizeMemoryList,
  truncateMemoryContent,
} from '@/roles/memories';
import { createChatMemory } from '@/roles/memorySync';

interface AppendMemoryInput {
  contact: Contact;
  content: string;
  /** The role's memories, newest first. */
  currentMemoryList: readonly MemoryItem[];
  /**
   * Called immediately with the new list. Called a second time after the server has stored the
   * memory, with the memory's server id in the list.
   */
  persistMemoryList: (list: MemoryItem[]) => void;
}

export interface AppendMemoryResult {
  /** All memories of the role after the addition, newest first. */
  memoryList: MemoryItem[];
  /** Whether the server has stored the memory. */
  synced: boolean;
  /**
   * Why the request has failed. If `synced` is false and there is no error, no request was sent:
   * the text is empty, or the role has no conversation on the server.
   */
  error?: unknown;
}

/** Adds a memory to a role, on the device and on the server. Never rejects. */
export async function appendAndSyncContactMemory({
  contact: { cid, serverId },
  content,
  currentMemoryList,
  persistMemoryList,
}: AppendMemoryInput): Promise<AppendMemoryResult> {
  const known = normalizeMemoryList(currentMemoryList);
  const memory = {
    content: truncateMemoryContent(content),
    clientMemoryId: createId(),
    clientMemoryTs: getNextClientMemoryTs(known),
  };
  if (!memory.content) return { memoryList: known, synced: false };
  const memoryList = [memory, ...known];
  persistMemoryList(memoryList);
  if (!cid || !serverId) return { memoryList, synced: false };

  try {
    const created = await createChatMemory(
      { ...memory, cid, memberId: serverId },
      WITHOUT_ERROR_TOASTS,
    );
    const stored = {
      ...memory,
      id: created.id,
      clientMemoryId: created.clientMemoryId || memory.clientMemoryId,
      clientMemoryTs: created.clientMemoryTs || memory.clientMemoryTs,
    };
    persistMemoryList([stored, ...known]);
    return { memoryList: [stored, ...known], synced: true };
  } catch (error) {
    return { memoryList, synced: false, error };
  }
}
