import type { ApiRequestOptions } from '@/core/api';
import { AbortedError, getSessionSignal, sendInOrder } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import {
  createMemory,
  deleteMemory,
  updateMemory,
  type MemorySendOutcome,
  type MemoryTarget,
} from './sendMemory';
import { getCurrentMemoryList, storeMemoryList } from './storeMemoryList';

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

interface SentMemory {
  item: MemoryItem;
  outcome: MemorySendOutcome;
}

/** Sends all items in parallel. Never rejects: a failed request counts as a failed item. */
function sendMemoriesInParallel(
  items: readonly MemoryItem[],
  send: (item: MemoryItem) => Promise<MemorySendOutcome>,
): Promise<SentMemory[]> {
  return Promise.all(
    items.map(async (item): Promise<SentMemory> => {
      try {
        return { item, outcome: await send(item) };
      } catch {
        // Drop the error, because the API client has already shown it. The caller only counts the
        // failures.
        return { item, outcome: { kind: 'failed' } };
      }
    }),
  );
}

const hasFailed = ({ outcome }: SentMemory): boolean =>
  outcome.kind === 'failed' || outcome.kind === 'textNotSent';

/**
 * Sends the updates, then the new memories, then the deletions. Stops between these steps if
 * the target's `shouldStop` returns true. Never rejects: the result counts the failures.
 */
async function sendAllChanges(
  target: MemoryTarget,
  { newMemories, updatedMemories, deletedMemories }: MemoryChanges,
): Promise<MemorySendResult> {
  const { shouldStop } = target;
  const updates = await sendMemoriesInParallel(updatedMemories, (item) =>
    updateMemory(target, item),
  );
  // The list begins with the newest memory, but the server should receive the oldest memory first.
  const creations = shouldStop()
    ? []
    : await sendMemoriesInParallel(newMemories.toReversed(), (item) => createMemory(target, item));
  const deletions = shouldStop()
    ? []
    : await sendMemoriesInParallel(deletedMemories, (item) => deleteMemory(target, item));

  const acceptedMemories: AcceptedMemories = new Map();
  for (const { item, outcome } of [...updates, ...creations]) {
    if ('memory' in outcome) acceptedMemories.set(item.clientMemoryId, outcome.memory);
  }
  return {
    acceptedMemories,
    undeleted: deletions.filter(hasFailed).map(({ item }) => item),
    failureCount: [...updates, ...creations, ...deletions].filter(hasFailed).length,
  };
}

/**
 * Returns the result for a role without a conversation on the server. All changes count as failed,
 * because they cannot be sent.
 */
const createUnsentResult = ({
  newMemories,
  updatedMemories,
  deletedMemories,
}: MemoryChanges): MemorySendResult => ({
  acceptedMemories: new Map(),
  undeleted: deletedMemories,
  failureCount: newMemories.length + updatedMemories.length + deletedMemories.length,
});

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
 * Sends changes of a role's memories to the server, and stores the response. The result counts the
 * failed requests. Resolves to undefined if the session has ended or the role no longer exists.
 *
 * Calls wait for each other, so that older texts cannot arrive after newer ones. `getChanges` is
 * called after the wait, so that it can return the latest changes.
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
    const changes = getChanges();
    const { cid, serverId: memberId } = role;
    const result = cid
      ? await sendAllChanges({ cid, memberId, options, shouldStop: () => !findRole() }, changes)
      : createUnsentResult(changes);
    const current = findRole();
    if (!current) return undefined;
    // Read the list now, because it may have changed during the requests.
    const list = getCurrentMemoryList(current);
    if (result.acceptedMemories.size > 0) {
      storeMemoryList(current, mergeAcceptedMemories(list, result.acceptedMemories));
    }
    return result;
  }).catch((error: unknown) => {
    // `sendInOrder` rejects with an `AbortedError` if the session has ended before the changes
    // could be sent. This is not a failure.
    if (error instanceof AbortedError) return undefined;
    throw error;
  });
}
