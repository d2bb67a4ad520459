import { getUserId } from '@/core/profile';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { EndedCall } from '@/model';

/** A call for which the role's memory is not written yet, or not yet stored on the server. */
export interface PendingCallMemory {
  /** Id of the message about the call. */
  messageId: string;
  params: EndedCall;
  /** Whether this device has stored the role's memory of the call. */
  isRemembered?: boolean;
}

/**
 * How long the transcript of a call is kept if the role's memory of the call cannot be written yet.
 * Older transcripts are dropped, since calls are private.
 */
const MAX_TRANSCRIPT_AGE_MS = 30 * 24 * 60 * 60 * 1000;

/** The key contains the user id, because the calls stay stored after a sign-out. */
const getStorageKey = (userId = getUserId()): string => `unremembered_calls:${userId}`;

export const getPendingCallMemories = (): PendingCallMemory[] =>
  readStoredJson<PendingCallMemory[]>(getStorageKey(), []).filter(
    ({ params }) => Date.now() - params.callRecordAction.endedAt < MAX_TRANSCRIPT_AGE_MS,
  );

function savePendingCallMemories(memories: PendingCallMemory[]): void {
  if (memories.length > 0) SyncStorage.trySetItem(getStorageKey(), JSON.stringify(memories));
  else SyncStorage.removeItem(getStorageKey());
}

export const addPendingCallMemory = (memory: PendingCallMemory): void =>
  savePendingCallMemories([...getPendingCallMemories(), memory]);

/** Prevents a second memory of the call, and deletes the transcript, which is no longer needed. */
export const markCallAsRemembered = (messageId: string): void =>
  savePendingCallMemories(
    getPendingCallMemories().map((memory) =>
      memory.messageId === messageId
        ? { ...memory, params: { ...memory.params, transcriptText: undefined }, isRemembered: true }
        : memory,
    ),
  );

export const removePendingCallMemory = (messageId: string): void =>
  savePendingCallMemories(
    getPendingCallMemories().filter((memory) => memory.messageId !== messageId),
  );

/** Deletes the stored calls of a user whose account is deleted. */
export const deletePendingCallMemoriesOfUser = (userId: string): void =>
  SyncStorage.removeItem(getStorageKey(userId));
