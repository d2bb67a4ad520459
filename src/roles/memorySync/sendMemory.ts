import { getServerError, isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import type { MemoryItem } from '@/model';
import { markMemoryDeletionsAsSynced } from './deletedMemories';
import {
  createChatMemory,
  deleteChatMemory,
  updateChatMemory,
  type RemoteMemory,
} from './memoryApi';

/*
 * Functions that send one memory. They resolve to an outcome that the caller stores, and reject if
 * the request fails.
 */

/**
 * Error code of the server: a memory with this client id already exists. This happens if the
 * response to an earlier request was lost.
 */
export const MEMORY_ALREADY_EXISTS_CODE = 1500;

export const isMemoryAlreadyExistsError = (error: unknown): boolean =>
  getServerError(error).code === MEMORY_ALREADY_EXISTS_CODE;

/**
 * Gives an id to a memory that the server already has, so that the app does not upload the memory
 * again. Uses the client id, which all requests accept, because the server's own id is unknown.
 */
export const markMemoryAsExisting = (item: MemoryItem, clientMemoryId: string): MemoryItem => ({
  ...item,
  id: item.id || clientMemoryId,
  clientMemoryId: item.clientMemoryId || clientMemoryId,
});

/** The conversation whose memories are sent. */
export interface ConversationForMemoryUpload {
  cid: string;
  /** The id of the role on the server. New memories cannot be created without this id. */
  memberId?: string;
  /** Whether the session has ended or the role no longer exists. */
  shouldStop: () => boolean;
  options?: ApiRequestOptions;
}

export type MemorySendOutcome =
  /** `memory` contains the ids and the time from the server. */
  | { kind: 'accepted'; memory: MemoryItem }
  /**
   * The server already had the memory, perhaps with an older text. Sending the new text has failed.
   */
  | { kind: 'textNotSent'; memory: MemoryItem }
  | { kind: 'deleted' }
  /** No request was sent, because the memory or the role lacks an id that the request needs. */
  | { kind: 'idMissing' };

const ID_MISSING: MemorySendOutcome = { kind: 'idMissing' };

const mergeServerResponseIntoMemory = (
  item: MemoryItem,
  response?: Partial<RemoteMemory>,
): MemoryItem => ({
  ...item,
  id: response?.id || item.id,
  clientMemoryId: response?.clientMemoryId || item.clientMemoryId,
  clientMemoryTs: response?.clientMemoryTs || item.clientMemoryTs,
  pendingUpdate: undefined,
});

async function sendMemoryText(
  { cid, options }: ConversationForMemoryUpload,
  item: MemoryItem,
): Promise<MemorySendOutcome> {
  const { clientMemoryId, content } = item;
  if (!clientMemoryId) return ID_MISSING;
  const response = await updateChatMemory({ cid, clientMemoryId, content }, options);
  return { kind: 'accepted', memory: mergeServerResponseIntoMemory(item, response) };
}

export async function createMemoryOnServer(
  target: ConversationForMemoryUpload,
  item: MemoryItem,
): Promise<MemorySendOutcome> {
  const { cid, memberId, options } = target;
  const { clientMemoryId, clientMemoryTs, content } = item;
  if (!memberId || !clientMemoryId || !clientMemoryTs) return ID_MISSING;
  const memory = { clientMemoryId, cid, memberId, content, clientMemoryTs };
  try {
    const response = await createChatMemory(memory, options);
    return { kind: 'accepted', memory: mergeServerResponseIntoMemory(item, response) };
  } catch (error) {
    if (!isMemoryAlreadyExistsError(error)) throw error;
  }
  // An earlier request has already created the memory. Update its text, because the user may have
  // changed the text since that request.
  const existing = markMemoryAsExisting(item, clientMemoryId);
  try {
    return await sendMemoryText(target, existing);
  } catch {
    return { kind: 'textNotSent', memory: { ...existing, pendingUpdate: true } };
  }
}

export async function updateMemoryOnServer(
  target: ConversationForMemoryUpload,
  item: MemoryItem,
): Promise<MemorySendOutcome> {
  try {
    return await sendMemoryText(target, item);
  } catch (error) {
    if (!isRejectedByServer(error, [404])) throw error;
    // Another device has deleted the memory, but the user has edited it here, so create it again.
    return createMemoryOnServer(target, item);
  }
}

export async function deleteMemoryOnServer(
  { cid, shouldStop, options }: ConversationForMemoryUpload,
  { clientMemoryId }: MemoryItem,
): Promise<MemorySendOutcome> {
  if (!clientMemoryId) return ID_MISSING;
  try {
    await deleteChatMemory(cid, clientMemoryId, options);
  } catch (error) {
    // Ignore the error 404, because it means that another device has already deleted the memory.
    if (!isRejectedByServer(error, [404])) throw error;
  }
  if (!shouldStop()) markMemoryDeletionsAsSynced(cid, [clientMemoryId]);
  return { kind: 'deleted' };
}
