import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { LoginType, type UserProfile } from '@/model';
import { pauseAndDrainContactMemorySync, resumeContactMemorySync } from '@/roles';
import { generateTascalCode, verifyTascalCode } from './bindApi';

/*
 * A rebind links an old account to the user's account in the sibling app, which is called Tascal.
 * Some names and the storage key call it a "migration". A rebind has three steps:
 * 1. `prepareTascalRebindMigration` creates a code while the user is signed in.
 * 2. The user signs in again.
 * 3. `verifyPendingTascalRebindMigration` sends the code, which links the accounts.
 */

/**
 * The stored code that links the user's account to their account in Tascal, the sibling app. The
 * app sends the code after the next sign-in.
 */
interface StoredAccountLinkingCode {
  /**
   * "failed" means that the accounts could not be linked, even if only the connection was lost. The
   * app never tries again, because the user would have to sign in again for each attempt.
   */
  status: 'pending' | 'failed';
  code: string;
  /**
   * The id of the user's account that will be linked to the sibling app. This account was signed in
   * when the server created the code for linking the accounts.
   */
  sourceUserId: string;
}

export const TASCAL_REBIND_CODE_TTL_SECONDS = 1_728_000;
/**
 * Only accounts that were created before this time can be linked to the user's account in the
 * sibling app (Tascal) at the next sign-in. Users of newer accounts can enter a code from Tascal
 * instead.
 */
export const TASCAL_REBIND_CUTOFF = Date.parse('2026-07-10T11:30:00+08:00');

/** Timestamps below this value are in seconds, not in milliseconds. */
const MIN_TIMESTAMP_READ_AS_MILLISECONDS = 1_000_000_000_000;

/** Only accounts with these sign-in methods can be linked to Tascal, the sibling app. */
const LOGIN_TYPES_ALLOWING_ACCOUNT_LINKING: readonly (LoginType | null)[] = [
  LoginType.APPLE,
  LoginType.PHONE,
];

type CreationTime = UserProfile['createdAt'];

function parseCreationTime(createdAt: CreationTime): number {
  if (typeof createdAt !== 'number') return Date.parse(createdAt ?? '');
  return createdAt < MIN_TIMESTAMP_READ_AS_MILLISECONDS ? createdAt * 1000 : createdAt;
}

/**
 * Whether this account can be linked to the user's account in the sibling app. `uid2` is the user's
 * id in that app. If `uid2` is set, the accounts are already linked.
 */
export const shouldPrepareTascalRebind = (
  createdAt: CreationTime,
  uid2: string | undefined,
  loginType: LoginType | null,
): boolean =>
  !uid2 &&
  LOGIN_TYPES_ALLOWING_ACCOUNT_LINKING.includes(loginType) &&
  parseCreationTime(createdAt) < TASCAL_REBIND_CUTOFF;

/**
 * Returns the stored code with which the server can link an account to the sibling app. The user
 * may have signed in to a different account since the code was created.
 */
function readStoredAccountLinkingCode(): StoredAccountLinkingCode | null {
  const stored = readStoredJson<Partial<StoredAccountLinkingCode> | null>(
    STORAGE_KEYS.TASCAL_REBIND_MIGRATION,
    null,
  );
  return stored?.code && stored.sourceUserId ? (stored as StoredAccountLinkingCode) : null;
}

const storeAccountLinkingCode = (state: StoredAccountLinkingCode): void =>
  SyncStorage.setItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION, JSON.stringify(state));

const deleteStoredAccountLinkingCode = (): void =>
  SyncStorage.removeItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION);

/**
 * Returns the stored data for linking this account to the user's account in the sibling app.
 * Returns null if there is nothing to link, or if an attempt has failed.
 */
export function getTascalRebindMigrationState(): StoredAccountLinkingCode | null {
  const state = readStoredAccountLinkingCode();
  return state?.status === 'pending' ? state : null;
}

/**
 * Requests a linking code from the server, and stores the code for the next sign-in. Pauses the
 * upload of memories until a sign-in has used the code: `markSignInComplete` then resumes the
 * upload.
 */
async function createLinkingCodeForNextSignIn(
  sourceUserId: string,
): Promise<StoredAccountLinkingCode> {
  try {
    await rejectIfAborted(getSessionSignal(), pauseAndDrainContactMemorySync('tascal-rebind'));
    const { code } = await generateTascalCode(TASCAL_REBIND_CODE_TTL_SECONDS);
    const state: StoredAccountLinkingCode = { status: 'pending', code, sourceUserId };
    storeAccountLinkingCode(state);
    return state;
  } catch (error) {
    resumeContactMemorySync('tascal-rebind');
    throw error;
  }
}

/**
 * Prepares the linking of this account to the user's account in Tascal, the sibling app. Requests a
 * code from the server and stores it. The next sign-in sends the code back, which links the
 * accounts. Until then, the upload of the roles' memories is paused, so that no upload is running
 * while the server joins the accounts. Resolves to null if no code was requested, for example
 * because the accounts are already linked.
 */
export async function prepareTascalRebindMigration(
  sourceUserId: string,
  createdAt: CreationTime,
  uid2: string | undefined,
  loginType: LoginType | null,
): Promise<StoredAccountLinkingCode | null> {
  const stored = readStoredAccountLinkingCode();
  const ownState = stored?.sourceUserId === sourceUserId ? stored : null;
  const hasFailed = ownState?.status === 'failed';
  const canLink =
    !!sourceUserId && !hasFailed && shouldPrepareTascalRebind(createdAt, uid2, loginType);
  if (canLink) return createLinkingCodeForNextSignIn(sourceUserId);

  // The upload of the roles' memories is paused while a linking code waits for the next sign-in.
  // This account gets no code, so resume the upload, which an earlier call may have paused.
  resumeContactMemorySync('tascal-rebind');
  // Delete the stored state if the accounts are already linked, or if the user has signed in with
  // Google, because such accounts cannot be linked. Otherwise, keep the state, because the status
  // "failed" prevents another attempt.
  const isStateUseless = !!uid2 || loginType === LoginType.GOOGLE;
  if (ownState && isStateUseless) deleteStoredAccountLinkingCode();
  return null;
}

/**
 * Links this account to the user's account in the sibling app, by sending the stored code to the
 * server. Resolves to the id of the account for which the code was created, or to null if no code
 * is stored.
 *
 * If the request fails for any reason, rejects and marks the code as failed, so that the code is
 * never sent again.
 */
export async function verifyPendingTascalRebindMigration(): Promise<string | null> {
  const state = getTascalRebindMigrationState();
  if (!state) return null;
  try {
    await verifyTascalCode(state.code);
  } catch (error) {
    storeAccountLinkingCode({ ...state, status: 'failed' });
    throw error;
  }
  deleteStoredAccountLinkingCode();
  return state.sourceUserId;
}
