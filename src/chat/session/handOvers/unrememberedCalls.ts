import { getUserId } from '@/core/profile';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { CallParams } from '@/model';

/** A call that its role has yet to remember. */
export interface UnrememberedCall {
  /** The message that tells of it. */
  messageId: string;
  params: CallParams;
}

/** Nobody waits longer for a role that does not come back, and what was said is private. */
const KEPT_FOR = 30 * 24 * 60 * 60 * 1000;

/** They outlast a crash, a restart and a sign-out: a summary takes longer than to close the app. */
const keyOf = (userId = getUserId()): string => `unremembered_calls:${userId}`;

export const getUnrememberedCalls = (): UnrememberedCall[] =>
  readStoredJson<UnrememberedCall[]>(keyOf(), []).filter(
    ({ params }) => Date.now() - params.callRecordAction.endedAt < KEPT_FOR,
  );

function save(calls: UnrememberedCall[]): void {
  if (calls.length > 0) SyncStorage.note(keyOf(), JSON.stringify(calls));
  else SyncStorage.removeItem(keyOf());
}

export const keepCall = (call: UnrememberedCall): void => save([...getUnrememberedCalls(), call]);

export const forgetCall = (messageId: string): void =>
  save(getUnrememberedCalls().filter((call) => call.messageId !== messageId));

/** For an account that is deleted. */
export const forgetCallsOf = (userId: string): void => SyncStorage.removeItem(keyOf(userId));
