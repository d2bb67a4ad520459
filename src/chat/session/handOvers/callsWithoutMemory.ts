import { getUserId } from '@/core/profile';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { CallParams } from '@/model';

/** A call of which the role has no memory yet. */
export interface CallWithoutMemory {
  /** Id of the call's message. */
  messageId: string;
  params: CallParams;
}

/** Calls are private, so delete them if the role does not return within this time. */
const MAX_AGE_MS = 30 * 24 * 60 * 60 * 1000;

/**
 * Calls are stored by user, so that they survive a crash, a restart and a sign-out: writing the
 * summary takes longer than closing the app.
 */
const getStorageKey = (userId = getUserId()): string => `unremembered_calls:${userId}`;

export const getCallsWithoutMemory = (): CallWithoutMemory[] =>
  readStoredJson<CallWithoutMemory[]>(getStorageKey(), []).filter(
    ({ params }) => Date.now() - params.callRecordAction.endedAt < MAX_AGE_MS,
  );

function save(calls: CallWithoutMemory[]): void {
  if (calls.length > 0) SyncStorage.note(getStorageKey(), JSON.stringify(calls));
  else SyncStorage.removeItem(getStorageKey());
}

export const storeCallWithoutMemory = (call: CallWithoutMemory): void =>
  save([...getCallsWithoutMemory(), call]);

export const removeCallWithoutMemory = (messageId: string): void =>
  save(getCallsWithoutMemory().filter((call) => call.messageId !== messageId));

/** Call it when the account is deleted. */
export const removeCallsOfUser = (userId: string): void =>
  SyncStorage.removeItem(getStorageKey(userId));
