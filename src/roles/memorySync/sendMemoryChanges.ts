import type { ApiRequestOptions } from '@/core/api';
import { AbortedError, getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { markMemoryDeletionsAsSynced } from './deletedMemories';
import { sendInMemoryOrder } from './sendInMemoryOrder';
import {
  createMemoryOnServer,
  deleteMemoryOnServer,
  updateMemoryOnServer,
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

/**
 * Memories that the server has, with the ids and times from the server. The keys are the client ids.
 */
type MemoriesOnServer = ReadonlyMap<string, MemoryItem>;

interface MemorySendResult {
  /** The sent memories that the server has now, even if sending their latest text has failed. */
  memoriesOnServer: MemoriesOnServer;
  /** The memories whose deletion has failed. */
  undeleted: MemoryItem[];
  /** The number of changes that could not be sent, including deletions. */
  failureCount: number;
}

/**
 * Sends changes of a role's memories, and stores the outcome on the device. Calls `getChanges`
 * after all earlier changes have been sent.
 *
 * Failed requests do not reject, but are counted in the result. Resolves to undefined if the user
 * has signed out or the role was deleted.
 */
export async function sendMemoryChanges(
  roleId: string,
  getChanges: (role: Contact) => MemoryChanges,
  options?: ApiRequestOptions,
): Promise<MemorySendResult | undefined> {
  const session = getSessionSignal();
  /** Throws `AbortedError` if the user has signed out or the role was deleted. */
  const getRoleOrAbort = (): Contact => {
    const role = session.aborted ? undefined : getContacts().find(({ id }) => id === roleId);
    if (!role) throw new AbortedError();
    return role;
  };
  const throwIfRoleIsGone = (): void => void getRoleOrAbort();

  async function sendAndStore(): Promise<MemorySendResult> {
    const role = getRoleOrAbort();
    const { updatedMemories, newMemories, deletedMemories } = getChanges(role);
    const target = { cid: role.cid, memberId: role.serverId, options };

    const updates = await Promise.all(
      updatedMemories.map((item) => updateMemoryOnServer(target, item)),
    );
    throwIfRoleIsGone();
    // Begin with the oldest memory. The requests may still arrive in another order, so each of them
    // also contains the time at which its memory was created.
    const creations = await Promise.all(
      newMemories.toReversed().map((item) => createMemoryOnServer(target, item)),
    );
    throwIfRoleIsGone();
    const areDeleted = await Promise.all(
      deletedMemories.map((item) => deleteMemoryOnServer(target, item)),
    );

    // Read the role again, because it may have changed during the requests.
    const currentRole = getRoleOrAbort();
    const deleted = deletedMemories.filter((_, index) => areDeleted[index]);
    storeDeletions(currentRole, deleted);
    const saves = [...updates, ...creations];
    const memoriesOnServer = storeSavedMemories(currentRole, saves);

    const undeleted = deletedMemories.filter((_, index) => !areDeleted[index]);
    const failedSaves = saves.filter(({ kind }) => kind !== 'accepted');
    return {
      memoriesOnServer,
      undeleted,
      failureCount: failedSaves.length + undeleted.length,
    };
  }

  try {
    return await sendInMemoryOrder(roleId, sendAndStore);
  } catch (error) {
    if (error instanceof AbortedError) return undefined;
    throw error;
  }
}

function storeDeletions({ cid }: Contact, deletedMemories: MemoryItem[]): void {
  const deletedIds = deletedMemories.flatMap(({ clientMemoryId }) => clientMemoryId ?? []);
  if (cid) markMemoryDeletionsAsSynced(cid, deletedIds);
}

function storeSavedMemories(role: Contact, outcomes: MemorySendOutcome[]): MemoriesOnServer {
  const memoriesOnServer = new Map(
    outcomes.flatMap((outcome) =>
      outcome.kind === 'notSent' ? [] : [[outcome.clientMemoryId, outcome.memory]],
    ),
  );
  if (memoriesOnServer.size > 0) {
    const list = updateMemoriesAcceptedByServer(getRoleMemories(role), memoriesOnServer);
    storeRoleMemories(role, list);
  }
  return memoriesOnServer;
}

/**
 * Adds the ids and times from the server to a list of memories. If the user has changed a text
 * during the request, keeps the new text, and marks it as unsent.
 */
export const updateMemoriesAcceptedByServer = (
  list: readonly MemoryItem[],
  memoriesOnServer: MemoriesOnServer,
): MemoryItem[] =>
  list.map((item) => {
    const sent = item.clientMemoryId && memoriesOnServer.get(item.clientMemoryId);
    if (!sent) return item;
    const { id, clientMemoryId, clientMemoryTs } = sent;
    const isUnsent = sent.pendingUpdate || item.content !== sent.content || undefined;
    return { ...item, id, clientMemoryId, clientMemoryTs, pendingUpdate: isUnsent };
  });
