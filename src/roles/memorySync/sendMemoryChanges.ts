import type { ApiRequestOptions } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { AbortedError, getSessionSignal, sendInOrderPerRecord } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { markMemoryDeletionsAsSynced } from './deletedMemories';
import {
  createMemoryOnServer,
  deleteMemoryOnServer,
  updateMemoryOnServer,
  type MemoryRequestContext,
  type MemorySendOutcome,
} from './sendMemory';
import { getRoleMemories, storeRoleMemories } from './storeRoleMemories';

/** Changes to a role's memories that have not been sent to the server yet. */
export interface MemoryChanges {
  /** Newest first, like all lists of memories. */
  newMemories: MemoryItem[];
  updatedMemories: MemoryItem[];
  deletedMemories: MemoryItem[];
}

/** Memories with the ids and times from the server. The keys are the client ids. */
type MemoriesOnServer = ReadonlyMap<string, MemoryItem>;

interface MemorySendResult {
  acceptedMemories: MemoriesOnServer;
  /** The memories whose deletion has failed. */
  undeleted: MemoryItem[];
  /** The number of changes that could not be sent, including deletions. */
  failureCount: number;
}

interface SentMemory {
  item: MemoryItem;
  outcome: MemorySendOutcome | { kind: 'requestFailed'; error: unknown };
}

type SendMemory = (target: MemoryRequestContext, item: MemoryItem) => Promise<MemorySendOutcome>;

/** Sends one memory. Never rejects. Logs errors, but shows no toast, because the callers do. */
async function trySendMemory(
  send: SendMemory,
  target: MemoryRequestContext,
  item: MemoryItem,
): Promise<SentMemory> {
  const outcome = await send(target, item).catch(
    (error: unknown) => ({ kind: 'requestFailed', error }) as const,
  );
  const hasError = 'error' in outcome && !(outcome.error instanceof AbortedError);
  if (hasError) logger.error('Failed to send a memory:', outcome.error);
  return { item, outcome };
}

/**
 * Sends the updates, then the new memories, then the deletions. Within each of these steps, sends
 * all requests at the same time. If `shouldStop` returns true before a step, resolves to undefined.
 */
async function sendMemoryChangesInOrder(
  target: MemoryRequestContext,
  { newMemories, updatedMemories, deletedMemories }: MemoryChanges,
  shouldStop: () => boolean,
): Promise<SentMemory[] | undefined> {
  const steps: [MemoryItem[], SendMemory][] = [
    [updatedMemories, updateMemoryOnServer],
    // Begin with the oldest memory. The requests may still arrive in another order, so each of them
    // also contains the time at which its memory was created.
    [newMemories.toReversed(), createMemoryOnServer],
    [deletedMemories, deleteMemoryOnServer],
  ];
  const sentMemories: SentMemory[] = [];
  for (const [items, send] of steps) {
    if (shouldStop()) return undefined;
    const requests = items.map((item) => trySendMemory(send, target, item));
    sentMemories.push(...(await Promise.all(requests)));
  }
  return sentMemories;
}

/**
 * Adds the ids and times from the server to a list of memories. If the user has changed a text
 * during the request, keeps the new text, and marks it as unsent.
 */
export const updateMemoriesAcceptedByServer = (
  list: readonly MemoryItem[],
  acceptedMemories: MemoriesOnServer,
): MemoryItem[] =>
  list.map((item) => {
    const accepted = item.clientMemoryId && acceptedMemories.get(item.clientMemoryId);
    if (!accepted) return item;
    const { id, clientMemoryId, clientMemoryTs } = accepted;
    const isUnsent = accepted.pendingUpdate || item.content !== accepted.content || undefined;
    return { ...item, id, clientMemoryId, clientMemoryTs, pendingUpdate: isUnsent };
  });

/**
 * Updates the memories on this device after they were sent to the server. Returns the memories that
 * the server has stored.
 */
function storeSentMemories(role: Contact, sentMemories: SentMemory[]): MemoriesOnServer {
  const acceptedMemories = new Map<string, MemoryItem>();
  const deletedIds: string[] = [];
  for (const { item, outcome } of sentMemories) {
    if (outcome.kind === 'deleted') deletedIds.push(outcome.clientMemoryId);
    if ('memory' in outcome && item.clientMemoryId) {
      acceptedMemories.set(item.clientMemoryId, outcome.memory);
    }
  }
  if (role.cid) markMemoryDeletionsAsSynced(role.cid, deletedIds);
  if (acceptedMemories.size > 0) {
    const list = updateMemoriesAcceptedByServer(getRoleMemories(role), acceptedMemories);
    storeRoleMemories(role, list);
  }
  return acceptedMemories;
}

/**
 * Sends changes of a role's memories to the server, and stores the outcome on the device. Failed
 * requests do not reject, but are counted in the result. Resolves to undefined if the user has
 * signed out or the role was deleted.
 *
 * Calls for the same role run one after another, so that an older text cannot replace a newer one.
 * `getChanges` is therefore called only after all earlier calls have ended.
 */
export function sendMemoryChanges(
  roleId: string,
  getChanges: (role: Contact) => MemoryChanges,
  options?: ApiRequestOptions,
): Promise<MemorySendResult | undefined> {
  const signal = getSessionSignal();
  const findRole = () =>
    signal.aborted ? undefined : getContacts().find(({ id }) => id === roleId);

  async function sendAndStore(): Promise<MemorySendResult | undefined> {
    const role = findRole();
    if (!role) return undefined;
    const changes = getChanges(role);
    const target = { cid: role.cid, memberId: role.serverId, options };
    const sentMemories = await sendMemoryChangesInOrder(target, changes, () => !findRole());

    // Read the role again, because it may have changed during the requests.
    const currentRole = findRole();
    if (!sentMemories || !currentRole) return undefined;
    const acceptedMemories = storeSentMemories(currentRole, sentMemories);
    const unsentMemories = sentMemories
      .filter(({ outcome }) => outcome.kind !== 'accepted' && outcome.kind !== 'deleted')
      .map(({ item }) => item);
    return {
      acceptedMemories,
      undeleted: unsentMemories.filter((item) => changes.deletedMemories.includes(item)),
      failureCount: unsentMemories.length,
    };
  }

  return sendInOrderPerRecord(`memories ${roleId}`, sendAndStore).catch((error: unknown) => {
    // The session ended before all requests were completed.
    if (error instanceof AbortedError) return undefined;
    throw error;
  });
}
