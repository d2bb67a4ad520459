import { readFailure } from '@/core/api';
import type { MemoryItem } from '@/model';

/** The server has a memory with this client id: an earlier request has arrived after all. */
export const MEMORY_ALREADY_EXISTS_CODE = 1500;

export const isMemoryAlreadyExistsError = (error: unknown): boolean =>
  readFailure(error).code === MEMORY_ALREADY_EXISTS_CODE;

/** Until the server's own id is read, the client's stands for it. */
export const markMemoryAsExisting = (item: MemoryItem, clientMemoryId: string): MemoryItem => ({
  ...item,
  id: item.id || clientMemoryId,
  clientMemoryId: item.clientMemoryId || clientMemoryId,
});
