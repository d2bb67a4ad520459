import { apiClient, type ApiRequestOptions } from '@/core/api';
import { getDeletedMemoryIds } from './deletedMemories';

/*
 * The requests for memories. `clientMemoryId` is the id that the device gives to a new memory, and
 * `cid` is the id of the conversation to which the memory belongs.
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
  status: 'created' | 'exists' | 'failed';
  /** The id of the memory on the server. Missing if the server has refused the memory. */
  memoryId?: string;
  /** Why the server has refused the memory. */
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

export const createChatMemory = (
  memory: NewMemory & { cid: string },
  options?: ApiRequestOptions,
) =>
  apiClient.post<RemoteMemory>(MEMORIES_PATH, memory, {
    // 400: for example, the memory already exists. 429: too many requests.
    hideErrorStatuses: [400, 429],
    ...options,
  });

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
    /** Omit this for the first page. */
    loadMoreKey?: string;
  },
  options?: ApiRequestOptions,
): Promise<MemoryPage> {
  const { cid } = request;
  const deletedBefore = getDeletedMemoryIds(cid);
  const page = await apiClient.get<MemoryPage>(MEMORIES_PATH, request, options);
  // The response may still contain deleted memories. Also use the ids from before the request,
  // because `getDeletedMemoryIds` omits a memory as soon as the server has deleted it.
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
