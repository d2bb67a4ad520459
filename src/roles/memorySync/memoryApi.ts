import { apiClient, type ApiRequestOptions } from '@/core/api';
import type { MemoryItem } from '@/model';
import { getDeletedMemoryIds } from './deletedMemories';
import { getMemoryListByCid, setMemoryListByCid } from './memoryCache';

/*
 * The requests for memories. Two of them also use the data on the device: `createChatMemory` marks
 * the memory as unsent, and `getChatMemoriesPaginated` leaves out memories that were deleted here.
 */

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
  /** Missing if the server has refused the memory. */
  memoryId?: string;
  status: 'created' | 'exists' | 'failed';
  error?: string;
}

export interface NewMemory {
  clientMemoryId: string;
  /** The id of the role on the server. */
  memberId: string;
  content: string;
  clientMemoryTs: number;
}

const MEMORIES_PATH = '/v1/chat/memories/';

/**
 * Sets `pendingUpdate` of a new memory, so that the app sends the memory again if the request
 * fails.
 */
function markMemoryForResending(cid: string, clientMemoryId: string): void {
  const list = getMemoryListByCid(cid);
  const isUnmarked = (item: MemoryItem) =>
    item.clientMemoryId === clientMemoryId && !item.id && !item.pendingUpdate;
  if (!list.some(isUnmarked)) return;
  setMemoryListByCid(
    cid,
    list.map((item) => (isUnmarked(item) ? { ...item, pendingUpdate: true } : item)),
  );
}

/**
 * Sends a new memory. Before the request, marks the memory as unsent, so that the app sends it
 * again after a failure. The caller must store the response, which removes the mark.
 */
export function createChatMemory(
  memory: NewMemory & { cid: string },
  options?: ApiRequestOptions,
): Promise<RemoteMemory> {
  markMemoryForResending(memory.cid, memory.clientMemoryId);
  // Hide the error, because it may only mean that an earlier request has already created the
  // memory.
  return apiClient.post<RemoteMemory>(MEMORIES_PATH, memory, { hideError: true, ...options });
}

/**
 * Hides the toast for memories that another device has deleted, because the callers handle this
 * case.
 */
const NO_TOAST_IF_NOT_FOUND: ApiRequestOptions = { hideErrorStatuses: [404] };

export const updateChatMemory = (
  change: { cid: string; clientMemoryId: string; content: string },
  options?: ApiRequestOptions,
) =>
  apiClient.put<RemoteMemory>(MEMORIES_PATH, change, {
    ...NO_TOAST_IF_NOT_FOUND,
    ...options,
  });

export const deleteChatMemory = (
  cid: string,
  clientMemoryId: string,
  options?: ApiRequestOptions,
) =>
  apiClient.delete(MEMORIES_PATH, {
    ...NO_TOAST_IF_NOT_FOUND,
    ...options,
    data: { cid, clientMemoryId },
  });

/** Fetches a page of memories, without those that were deleted on this device. */
export async function getChatMemoriesPaginated(
  request: {
    cid: string;
    memberId: string;
    limit: number;
    /** Missing in the request for the first page. */
    loadMoreKey?: string;
  },
  options?: ApiRequestOptions,
): Promise<MemoryPage> {
  const { cid } = request;
  const deletedBefore = getDeletedMemoryIds(cid);
  const page = await apiClient.get<MemoryPage>(MEMORIES_PATH, request, options);
  // The response may still contain memories that the user has deleted on this device. Use the ids
  // from before and after the request, because an id is removed as soon as the server has deleted
  // the memory, which can happen during the request.
  const deleted = new Set([...deletedBefore, ...getDeletedMemoryIds(cid)]);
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

/** Records on the server that all memories of the account have been uploaded. */
export const markMemoryImported = () => apiClient.post('/v1/chat/sync/mark-memory-imported', {});
