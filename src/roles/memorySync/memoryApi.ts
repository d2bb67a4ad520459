import { apiClient, type ApiRequestOptions } from '@/core/api';
import { getDeletedMemories } from './deletedMemories';
import { noteUnsentMemory } from './memoryCache';

/** A memory as the server holds it. */
export interface RemoteMemory {
  id: string;
  clientMemoryId: string;
  clientMemoryTs: number;
  content: string;
}

export interface MemoryPage {
  memories?: RemoteMemory[];
  hasMore?: boolean;
  loadMoreKey?: string;
}

export interface MemoryImportResult {
  clientMemoryId: string;
  /** Absent when the server refused the memory. */
  memoryId?: string;
  status: 'created' | 'exists' | 'failed';
  error?: string;
}

export interface NewMemory {
  clientMemoryId: string;
  /** The server's id of the role. */
  memberId: string;
  content: string;
  clientMemoryTs: number;
}

const MEMORIES = '/v1/chat/memories/';

/** Until the caller keeps the answer, the memory counts as one that is to be sent again. */
export function createChatMemory(
  memory: NewMemory & { cid: string },
  options?: ApiRequestOptions,
): Promise<RemoteMemory> {
  noteUnsentMemory(memory.cid, memory.clientMemoryId);
  // That it exists already is no failure: an earlier try has brought it there.
  return apiClient.post<RemoteMemory>(MEMORIES, memory, { hideError: true, ...options });
}

/** Callers know what to do about a memory that another device has deleted. */
const UNLESS_GONE: ApiRequestOptions = { hideErrorStatuses: [404] };

export const updateChatMemory = (
  change: { cid: string; clientMemoryId: string; content: string },
  options = UNLESS_GONE,
) => apiClient.put<RemoteMemory>(MEMORIES, change, options);

export const deleteChatMemory = (cid: string, clientMemoryId: string, options = UNLESS_GONE) =>
  apiClient.delete(MEMORIES, { ...options, data: { cid, clientMemoryId } });

/** A page of what the server remembers, without what was deleted here. */
export async function getChatMemoriesPaginated(
  request: {
    cid: string;
    memberId: string;
    limit: number;
    /** Left out for the first page. */
    loadMoreKey?: string;
  },
  options?: ApiRequestOptions,
): Promise<MemoryPage> {
  const { cid } = request;
  const deletedBefore = getDeletedMemories(cid);
  const page = await apiClient.get<MemoryPage>(MEMORIES, request, options);
  // The page may be older than a deletion that the server has taken meanwhile.
  const deleted = new Set([...deletedBefore, ...getDeletedMemories(cid)]);
  if (deleted.size === 0) return page;
  return {
    ...page,
    memories: page.memories?.filter(({ clientMemoryId }) => !deleted.has(clientMemoryId)),
  };
}

export const batchImportChatMemories = (cid: string, memories: NewMemory[]) =>
  apiClient.post<{ results?: MemoryImportResult[] }>('/v1/chat/sync/memories/batch-import', {
    cid,
    memories,
  });

/** Tells the server that the account keeps no memories on the device alone any more. */
export const markMemoryImported = () => apiClient.post('/v1/chat/sync/mark-memory-imported', {});
