import { getServerError, isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { AbortedError, getSessionSignal, sendInOrder } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { clearDeletedMemoryIds } from './deletedMemories';
import {
  createChatMemory,
  deleteChatMemory,
  updateChatMemory,
  type RemoteMemory,
} from './memoryApi';
import { getCurrentMemoryList, storeMemoryList } from './storeMemoryList';

/**
 * Error code of the server: it already has a memory with this client id, because the response to an
 * earlier request was lost.
 */
export const MEMORY_ALREADY_EXISTS_CODE = 1500;

export const isMemoryAlreadyExistsError = (error: unknown): boolean =>
  getServerError(error).code === MEMORY_ALREADY_EXISTS_CODE;

/**
 * Marks a memory as existing on the server, by giving it an id. The server's own id is unknown
 * until the memories are fetched again, so the client id is used.
 */
export const markMemoryAsExisting = (item: MemoryItem, clientMemoryId: string): MemoryItem => ({
  ...item,
  id: item.id || clientMemoryId,
  clientMemoryId: item.clientMemoryId || clientMemoryId,
});

/** Changes to a role's memories that have not been sent to the server yet. */
export interface MemoryChanges {
  newMemories: MemoryItem[];
  updatedMemories: MemoryItem[];
  deletedMemories: MemoryItem[];
}

/** The memories that the server has accepted, by their client ids. */
type AcceptedMemories = Map<string | undefined, MemoryItem>;

interface MemorySendResult {
  acceptedMemories: AcceptedMemories;
  /** The memories whose deletion has failed. */
  undeleted: MemoryItem[];
  failureCount: number;
}

/**
 * Sends all items in parallel. Never rejects: resolves to the items that have failed or could not
 * be sent.
 */
async function sendInParallel(
  items: readonly MemoryItem[],
  send: (item: MemoryItem) => Promise<boolean>,
): Promise<MemoryItem[]> {
  // Ignore the errors here: the API client has already shown them, and the caller counts the
  // failures.
  const areSent = await Promise.all(items.map((item) => send(item).catch(() => false)));
  return items.filter((_, index) => !areSent[index]);
}

const applyMemoryResponse = (item: MemoryItem, response?: Partial<RemoteMemory>): MemoryItem => ({
  ...item,
  id: response?.id || item.id,
  clientMemoryId: response?.clientMemoryId || item.clientMemoryId,
  clientMemoryTs: response?.clientMemoryTs || item.clientMemoryTs,
  pendingUpdate: undefined,
});

/**
 * Sends the updates, then the new memories, then the deletions. Stops between these steps if
 * `shouldStop` returns true. Never rejects: the result counts the failures.
 */
async function sendAllChanges(
  { newMemories, updatedMemories, deletedMemories }: MemoryChanges,
  { cid, serverId }: Contact,
  shouldStop: () => boolean,
  options?: ApiRequestOptions,
): Promise<MemorySendResult> {
  const acceptedMemories: AcceptedMemories = new Map();

  // Each of the following functions sends one memory. They resolve to false if the memory lacks an
  // id that the request needs.
  const sendUpdate = async (item: MemoryItem): Promise<boolean> => {
    const { clientMemoryId, content } = item;
    if (!cid || !clientMemoryId) return false;
    const response = await updateChatMemory({ cid, clientMemoryId, content }, options);
    acceptedMemories.set(clientMemoryId, applyMemoryResponse(item, response));
    return true;
  };

  const create = async (item: MemoryItem): Promise<boolean> => {
    const { clientMemoryId, clientMemoryTs, content } = item;
    if (!cid || !serverId || !clientMemoryId || !clientMemoryTs) return false;
    const memory = { clientMemoryId, cid, memberId: serverId, content, clientMemoryTs };
    try {
      const response = await createChatMemory(memory, options);
      acceptedMemories.set(clientMemoryId, applyMemoryResponse(item, response));
      return true;
    } catch (error) {
      if (!isMemoryAlreadyExistsError(error)) throw error;
      const existing = markMemoryAsExisting(item, clientMemoryId);
      acceptedMemories.set(clientMemoryId, { ...existing, pendingUpdate: true });
      // Also send the text, because the user may have changed it since the earlier request.
      return sendUpdate(existing);
    }
  };

  const update = async (item: MemoryItem): Promise<boolean> => {
    try {
      return await sendUpdate(item);
    } catch (error) {
      if (!isRejectedByServer(error, [404])) throw error;
      // Another device has deleted the memory, but the user has edited it here, so create it again.
      return create(item);
    }
  };

  const remove = async ({ clientMemoryId }: MemoryItem): Promise<boolean> => {
    if (!cid || !clientMemoryId) return false;
    try {
      await deleteChatMemory(cid, clientMemoryId, options);
    } catch (error) {
      // 404: another device has deleted the memory already.
      if (!isRejectedByServer(error, [404])) throw error;
    }
    if (!shouldStop()) clearDeletedMemoryIds(cid, [clientMemoryId]);
    return true;
  };

  const failedUpdates = await sendInParallel(updatedMemories, update);
  // The list begins with the newest memory, but the server should receive the oldest memory first.
  const failedCreates = shouldStop() ? [] : await sendInParallel(newMemories.toReversed(), create);
  const undeleted = shouldStop() ? [] : await sendInParallel(deletedMemories, remove);
  return {
    acceptedMemories,
    undeleted,
    failureCount: failedUpdates.length + failedCreates.length + undeleted.length,
  };
}

/**
 * Updates a list with the memories that the server has accepted. Keeps texts that the user has
 * changed during the request.
 */
export const mergeAcceptedMemories = (
  list: readonly MemoryItem[],
  acceptedMemories: AcceptedMemories,
): MemoryItem[] =>
  list.map((item) => {
    const accepted = item.clientMemoryId && acceptedMemories.get(item.clientMemoryId);
    if (!accepted) return item;
    if (item.content === accepted.content) return accepted;
    // The user has edited the text during the request, so it must be sent again.
    return { ...accepted, content: item.content, pendingUpdate: true };
  });

/**
 * Sends changes of a role's memories to the server, and stores the response. Failed requests do not
 * reject the promise, but are counted in the result. Only one role's changes are sent at a time, so
 * that older texts cannot arrive after newer ones. `getChanges` is called after the previous
 * request has ended, so that it can return the latest changes. Resolves to undefined if the session
 * has ended or the role no longer exists.
 */
export function sendMemoryChanges(
  role: Contact,
  getChanges: () => MemoryChanges,
  options?: ApiRequestOptions,
): Promise<MemorySendResult | undefined> {
  const signal = getSessionSignal();
  const findRole = () =>
    signal.aborted ? undefined : getContacts().find(({ id }) => id === role.id);

  return sendInOrder('memories', async () => {
    if (!findRole()) return undefined;
    const result = await sendAllChanges(getChanges(), role, () => !findRole(), options);
    const current = findRole();
    if (!current) return undefined;
    // Read the list now, because it may have changed during the requests.
    const list = getCurrentMemoryList(current);
    if (result.acceptedMemories.size > 0) {
      storeMemoryList(current, mergeAcceptedMemories(list, result.acceptedMemories));
    }
    return result;
  }).catch((error: unknown) => {
    // This error means that the session has ended while the changes were waiting for an earlier
    // request.
    if (error instanceof AbortedError) return undefined;
    throw error;
  });
}
