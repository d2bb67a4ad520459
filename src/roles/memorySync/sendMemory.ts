import { getServerError, isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import type { MemoryItem } from '@/model';
import {
  createChatMemory,
  deleteChatMemory,
  updateChatMemory,
  type RemoteMemory,
} from './memoryApi';

/*
 * Functions that send one memory to the server. They change nothing on the device: they resolve to
 * an outcome that the caller stores. They reject if the request fails.
 *
 * All requests identify a memory by its `clientMemoryId`. The field `id` only shows that the server
 * has the memory.
 */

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

/** The conversation to which the sent memories belong. */
export interface MemoryRequestContext {
  /** Missing if the role has no conversation on the server yet. */
  cid?: string;
  /** The id of the role on the server. New memories cannot be created without this id. */
  memberId?: string;
  options?: ApiRequestOptions;
}

export type MemorySendOutcome =
  /** `memory` contains the ids and the time from the server. */
  | { kind: 'accepted'; memory: MemoryItem }
  /**
   * The server already had the memory, perhaps with an older text. Sending the new text has failed.
   */
  | { kind: 'textNotSent'; memory: MemoryItem; error: unknown }
  | { kind: 'deleted'; clientMemoryId: string }
  /** No request was sent, because the memory or the target lacks an id that the request needs. */
  | { kind: 'idMissing' };

const createAcceptedMemoryOutcome = (
  item: MemoryItem,
  response?: Partial<RemoteMemory>,
): MemorySendOutcome => ({
  kind: 'accepted',
  memory: {
    ...item,
    id: response?.id || item.id,
    clientMemoryId: response?.clientMemoryId || item.clientMemoryId,
    clientMemoryTs: response?.clientMemoryTs || item.clientMemoryTs,
    pendingUpdate: undefined,
  },
});

async function sendMemoryText(
  { cid, options }: MemoryRequestContext,
  item: MemoryItem,
): Promise<MemorySendOutcome> {
  const { clientMemoryId, content } = item;
  if (!cid || !clientMemoryId) return { kind: 'idMissing' };
  const response = await updateChatMemory({ cid, clientMemoryId, content }, options);
  return createAcceptedMemoryOutcome(item, response);
}

export async function createMemoryOnServer(
  target: MemoryRequestContext,
  item: MemoryItem,
): Promise<MemorySendOutcome> {
  const { cid, memberId, options } = target;
  const { clientMemoryId, clientMemoryTs, content } = item;
  if (!cid || !memberId || !clientMemoryId || !clientMemoryTs) return { kind: 'idMissing' };
  const memory = { clientMemoryId, cid, memberId, content, clientMemoryTs };
  try {
    const response = await createChatMemory(memory, options);
    return createAcceptedMemoryOutcome(item, response);
  } catch (error) {
    if (!isMemoryAlreadyExistsError(error)) throw error;
  }
  // An earlier request has already created the memory. Update its text, because the user may have
  // changed the text since that request.
  const existing = markMemoryAsExisting(item, clientMemoryId);
  try {
    return await sendMemoryText(target, existing);
  } catch (error) {
    return { kind: 'textNotSent', memory: { ...existing, pendingUpdate: true }, error };
  }
}

export async function updateMemoryOnServer(
  target: MemoryRequestContext,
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
  { cid, options }: MemoryRequestContext,
  { clientMemoryId }: MemoryItem,
): Promise<MemorySendOutcome> {
  if (!cid || !clientMemoryId) return { kind: 'idMissing' };
  try {
    await deleteChatMemory(cid, clientMemoryId, options);
  } catch (error) {
    // Ignore the error 404, because it means that another device has already deleted the memory.
    if (!isRejectedByServer(error, [404])) throw error;
  }
  return { kind: 'deleted', clientMemoryId };
}
