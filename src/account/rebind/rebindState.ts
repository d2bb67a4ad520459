import { getServerError } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { LoginType, type UserProfile } from '@/model';
import { pauseAndDrainContactMemorySync, resumeContactMemorySync } from '@/roles';
import { generateTascalCode, verifyTascalCode } from './bindApi';
import { shouldPrepareTascalRebind } from './shouldPrepareTascalRebind';

/*
 * A rebind links the user's account to their account in Tascal, the sibling app:
 * 1. `prepareTascalRebindMigration` gets a code from the server and stores it.
 * 2. The user signs in again.
 * 3. `verifyPendingTascalRebindMigration` sends the code back, which links the accounts.
 */

interface StoredRebind {
  /**
   * "failed" means that the server has responded to the code with an error. The app then requests
   * no new code for the account.
   */
  status: 'pending' | 'failed';
  code: string;
  /**
   * The id of the account that was signed in when the server created the code. The account that sends
   * the code back can be another one, because the sign-in may create a new account.
   */
  sourceUserId: string;
}

export const TASCAL_REBIND_CODE_TTL_SECONDS = 1_728_000;

function readStoredRebind(): StoredRebind | null {
  const stored = readStoredJson<Partial<StoredRebind> | null>(
    STORAGE_KEYS.TASCAL_REBIND_MIGRATION,
    null,
  );
  return stored?.code && stored.sourceUserId ? (stored as StoredRebind) : null;
}

const storeRebind = (rebind: StoredRebind): void =>
  SyncStorage.setItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION, JSON.stringify(rebind));

const deleteStoredRebind = (): void => SyncStorage.removeItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION);

/**
 * Returns the stored code with which a later sign-in will link the user's account to the sibling
 * app, or null if no link is pending.
 */
export function getTascalRebindMigrationState(): StoredRebind | null {
  const stored = readStoredRebind();
  return stored?.status === 'pending' ? stored : null;
}

/**
 * Stores a code with which a later sign-in links this account to Tascal, the sibling app. Pauses
 * the upload of the roles' memories until then (see `markSignInComplete`). Resolves to null if
 * linking is unnecessary or impossible.
 */
export async function prepareTascalRebindMigration(
  sourceUserId: string,
  createdAt: UserProfile['createdAt'],
  uid2: string | undefined,
  loginType: LoginType | null,
): Promise<StoredRebind | null> {
  const stored = readStoredRebind();
  const ownRebind = stored?.sourceUserId === sourceUserId ? stored : null;
  const hasFailed = ownRebind?.status === 'failed';
  const canLink = !!sourceUserId && shouldPrepareTascalRebind(createdAt, uid2, loginType);
  if (canLink && !hasFailed) return requestAndStoreCode(sourceUserId);

  // `requestAndStoreCode` may have paused the upload of the roles' memories earlier.
  resumeContactMemorySync('tascal-rebind');
  // The stored code is useless if the account is already linked, or if the user has signed in with
  // Google, because a sign-in with Google cannot link accounts.
  const isRebindObsolete = !!uid2 || loginType === LoginType.GOOGLE;
  if (ownRebind && isRebindObsolete) deleteStoredRebind();
  return null;
}

async function requestAndStoreCode(sourceUserId: string): Promise<StoredRebind> {
  try {
    await rejectIfAborted(getSessionSignal(), pauseAndDrainContactMemorySync('tascal-rebind'));
    const { code } = await generateTascalCode(TASCAL_REBIND_CODE_TTL_SECONDS);
    const rebind: StoredRebind = { status: 'pending', code, sourceUserId };
    storeRebind(rebind);
    return rebind;
  } catch (error) {
    resumeContactMemorySync('tascal-rebind');
    throw error;
  }
}

/**
 * Links the account to Tascal, the sibling app, by sending the stored code to the server. Resolves
 * to the id of the account that requested the code, or to null if no code is pending. Rejects if
 * the request fails.
 */
export async function verifyPendingTascalRebindMigration(): Promise<string | null> {
  const rebind = getTascalRebindMigrationState();
  if (!rebind) return null;
  try {
    await verifyTascalCode(rebind.code);
  } catch (error) {
    // If the connection was lost, the rebind stays pending, and the next sign-in sends the code
    // again. After an error from the server, give up. Otherwise, the app could ask the user to sign
    // in again and again.
    const hasServerResponded = getServerError(error).status > 0;
    if (hasServerResponded) storeRebind({ ...rebind, status: 'failed' });
    throw error;
  }
  deleteStoredRebind();
  return rebind.sourceUserId;
}
