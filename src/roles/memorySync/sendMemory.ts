import { getServerError, isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import type { MemoryItem } from '@/model';
import {
  createChatMemory,
  deleteChatMemory,
  updateChatMemory,
  type RemoteMemory,
} from './memoryApi';

/*
 * Functions that send one memory to the server. They never reject, and change nothing on the device:
 * they resolve to an outcome that the caller stores. Failures are logged, but not shown to the user.
 *
 * All requests identify a memory by its `clientMemoryId`. The field `id` only shows that the server
 * has the memory.
 */

/** The conversation to which the sent memories belong. */
export interface MemoryTarget {
  /** Missing if the role has no conversation on the server yet. */
  cid?: string;
  /** The id of the role on the server. New memories cannot be created without this id. */
  memberId?: string;
  options?: ApiRequestOptions;
}

/** The result for one memory. `clientMemoryId` is the id with which the memory was sent. */
export type MemorySendOutcome =
  /**
   * The server has the memory with the sent text. `memory` is the sent memory with the ids and the
   * time from the server.
   */
  | { kind: 'accepted'; clientMemoryId: string; memory: MemoryItem }
  /** The server already had the memory, perhaps with an older text. Sending the text has failed. */
  | { kind: 'textNotSent'; clientMemoryId: string; memory: MemoryItem }
  /** The memory stays unsent, because the request has failed or a required field is missing. */
  | { kind: 'notSent' };

export async function createMemoryOnServer(
  target: MemoryTarget,
  item: MemoryItem,
): Promise<MemorySendOutcome> {
  const { cid, memberId, options } = target;
  const { clientMemoryId, clientMemoryTs, content } = item;
  if (!cid || !memberId || !clientMemoryId || !clientMemoryTs) return { kind: 'notSent' };
  const memory = { clientMemoryId, cid, memberId, content, clientMemoryTs };
  try {
    const response = await createChatMemory(memory, options);
    return createAcceptedOutcome(item, clientMemoryId, response);
  } catch (error) {
    if (!isMemoryAlreadyExistsError(error)) {
      logFailedRequest(error);
      return { kind: 'notSent' };
    }
  }
  // An earlier request has already created the memory. Update its text, because the user may have
  // changed the text since that request.
  const existing = markMemoryAsExisting(item, clientMemoryId);
  try {
    return await sendText({ cid, clientMemoryId }, existing, options);
  } catch (error) {
    logFailedRequest(error);
    return { kind: 'textNotSent', clientMemoryId, memory: { ...existing, pendingUpdate: true } };
  }
}

export async function updateMemoryOnServer(
  target: MemoryTarget,
  item: MemoryItem,
): Promise<MemorySendOutcome> {
  const { cid, options } = target;
  const { clientMemoryId } = item;
  if (!cid || !clientMemoryId) return { kind: 'notSent' };
  try {
    return await sendText({ cid, clientMemoryId }, item, options);
  } catch (error) {
    // Another device has deleted the memory, but the user has edited it here, so create it again.
    if (isRejectedByServer(error, [404])) return createMemoryOnServer(target, item);
    logFailedRequest(error);
    return { kind: 'notSent' };
  }
}

/** Resolves to true if the memory no longer exists on the server. */
export async function deleteMemoryOnServer(
  { cid, options }: MemoryTarget,
  { clientMemoryId }: MemoryItem,
): Promise<boolean> {
  if (!cid || !clientMemoryId) return false;
  try {
    await deleteChatMemory(cid, clientMemoryId, options);
    return true;
  } catch (error) {
    const isAlreadyDeleted = isRejectedByServer(error, [404]);
    if (!isAlreadyDeleted) logFailedRequest(error);
    return isAlreadyDeleted;
  }
}

/** Updates the text of a memory that the server has. Rejects if the request fails. */
async function sendText(
  ids: { cid: string; clientMemoryId: string },
  item: MemoryItem,
  options?: ApiRequestOptions,
): Promise<MemorySendOutcome> {
  const response = await updateChatMemory({ ...ids, content: item.content }, options);
  return createAcceptedOutcome(item, ids.clientMemoryId, response);
}

const createAcceptedOutcome = (
  item: MemoryItem,
  clientMemoryId: string,
  response?: Partial<RemoteMemory>,
): MemorySendOutcome => ({
  kind: 'accepted',
  clientMemoryId,
  memory: {
    ...item,
    id: response?.id || item.id,
    clientMemoryId: response?.clientMemoryId || clientMemoryId,
    clientMemoryTs: response?.clientMemoryTs || item.clientMemoryTs,
    pendingUpdate: undefined,
  },
});

function logFailedRequest(error: unknown): void {
  const isSessionEnded = error instanceof AbortedError;
  if (!isSessionEnded) logger.error('Failed to send a memory:', error);
}

/**
 * Error code of the server: a memory with this client id already exists. This happens if the
 * response to an earlier request was lost.
 */
export const MEMORY_ALREADY_EXISTS_CODE = 1500;

export const isMemoryAlreadyExistsError = (error: unknown): boolean =>
  getServerError(error).code === MEMORY_ALREADY_EXISTS_CODE;

/**
 * Gives an id to a memory that the server already has, so that the app does not create the memory
 * again. The server's own id is unknown, so the client id takes its place.
 */
export const markMemoryAsExisting = (item: MemoryItem, clientMemoryId: string): MemoryItem => ({
  ...item,
  id: item.id || clientMemoryId,
  clientMemoryId: item.clientMemoryId || clientMemoryId,
});
