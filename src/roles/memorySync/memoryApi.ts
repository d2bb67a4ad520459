import { apiClient } from '@/core/api';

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

export const createChatMemory = (memory: NewMemory & { cid: string }) =>
  // That it exists already is no failure: an earlier try has brought it there.
  apiClient.post<RemoteMemory>(MEMORIES, memory, { hideError: true });

export const updateChatMemory = (change: {
  cid: string;
  clientMemoryId: string;
  content: string;
}) => apiClient.put<RemoteMemory>(MEMORIES, change);

export const getChatMemoriesPaginated = (page: {
  cid: string;
  memberId: string;
  limit: number;
  /** Left out for the first page. */
  loadMoreKey?: string;
}) => apiClient.get<MemoryPage>(MEMORIES, page);

export const deleteChatMemory = (cid: string, clientMemoryId: string) =>
  apiClient.delete(MEMORIES, { data: { cid, clientMemoryId } });

export const batchImportChatMemories = (cid: string, memories: NewMemory[]) =>
  apiClient.post<{ results?: MemoryImportResult[] }>('/v1/chat/sync/memories/batch-import', {
    cid,
    memories,
  });

/** Tells the server that the account keeps no memories on the device alone any more. */
export const markMemoryImported = () => apiClient.post('/v1/chat/sync/mark-memory-imported', {});
