import { logger } from '@/core/diagnostics';
import { AbortedError } from '@/core/events';
import type { MemoryItem } from '@/model';
import {
  createMemoryOnServer,
  deleteMemoryOnServer,
  updateMemoryOnServer,
  type ConversationForMemoryUpload,
  type MemorySendOutcome,
} from './sendMemory';

/** Changes to a role's memories that have not been sent to the server yet. */
export interface MemoryChanges {
  /** Newest first, like all lists of memories. */
  newMemories: MemoryItem[];
  updatedMemories: MemoryItem[];
  deletedMemories: MemoryItem[];
}

/** The memories that the server has accepted, by the ids that this device gave them. */
export type UploadedMemoriesByLocalMemoryId = Map<string, MemoryItem>;

export interface MemorySendResult {
  acceptedMemories: UploadedMemoriesByLocalMemoryId;
  /** The memories whose deletion has failed. */
  undeleted: MemoryItem[];
  failureCount: number;
}

interface SentMemory {
  item: MemoryItem;
  outcome: MemorySendOutcome | { kind: 'requestFailed' };
}

type SendMemory = (
  target: ConversationForMemoryUpload,
  item: MemoryItem,
) => Promise<MemorySendOutcome>;

/** Sends one memory. Never rejects: `outcome` says whether the request has failed. */
async function trySendMemory(
  send: SendMemory,
  target: ConversationForMemoryUpload,
  item: MemoryItem,
): Promise<SentMemory> {
  try {
    return { item, outcome: await send(target, item) };
  } catch (error) {
    // Only log the error, without a toast. The caller counts the failures and handles them.
    if (!(error instanceof AbortedError)) logger.error('Failed to send a memory:', error);
    return { item, outcome: { kind: 'requestFailed' } };
  }
}

const hasFailed = ({ outcome }: SentMemory): boolean =>
  outcome.kind !== 'accepted' && outcome.kind !== 'deleted';

/**
 * Sends the updates, then the new memories, then the deletions. Within each of these steps, sends
 * all requests at the same time. Stops between the steps if `shouldStop` returns true. Never
 * rejects: the result contains the number of failures.
 */
export async function sendMemoryChangesInOrder(
  target: ConversationForMemoryUpload,
  { newMemories, updatedMemories, deletedMemories }: MemoryChanges,
): Promise<MemorySendResult> {
  const sendInParallel = async (items: MemoryItem[], send: SendMemory): Promise<SentMemory[]> =>
    target.shouldStop() ? [] : Promise.all(items.map((item) => trySendMemory(send, target, item)));

  const updates = await sendInParallel(updatedMemories, updateMemoryOnServer);
  // Begin with the oldest memory. The requests may still arrive in another order, so each of them
  // also contains the time at which its memory was created.
  const creations = await sendInParallel(newMemories.toReversed(), createMemoryOnServer);
  const deletions = await sendInParallel(deletedMemories, deleteMemoryOnServer);

  const acceptedMemories: UploadedMemoriesByLocalMemoryId = new Map();
  for (const { item, outcome } of [...updates, ...creations]) {
    const { clientMemoryId } = item;
    if (clientMemoryId && 'memory' in outcome) acceptedMemories.set(clientMemoryId, outcome.memory);
  }
  return {
    acceptedMemories,
    undeleted: deletions.filter(hasFailed).map(({ item }) => item),
    failureCount: [...updates, ...creations, ...deletions].filter(hasFailed).length,
  };
}
