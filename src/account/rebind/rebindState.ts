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
   * "failed" means that the server has refused the code. The app then never asks the user to sign in
   * for a rebind again.
   */
  status: 'pending' | 'failed';
  code: string;
  /** The id of the account that was signed in when the server created the code. */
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

/** Returns the rebind that the next sign-in will complete, or null. */
export function getTascalRebindMigrationState(): StoredRebind | null {
  const stored = readStoredRebind();
  return stored?.status === 'pending' ? stored : null;
}

/**
 * Prepares the rebind of the signed-in account: stores a new code for the next sign-in, and pauses
 * the upload of the roles' memories until that sign-in is complete. Resolves to null if the account
 * cannot be linked, is already linked, or if an earlier rebind has failed.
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
  const canPrepare =
    !!sourceUserId && !hasFailed && shouldPrepareTascalRebind(createdAt, uid2, loginType);
  if (canPrepare) return requestAndStoreCode(sourceUserId);

  // An earlier call may have paused the upload.
  resumeContactMemorySync('tascal-rebind');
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
    // Even if an older code is still stored, no memories are uploaded while the server links the
    // accounts: each sign-out pauses the upload until the next sign-in is complete.
    resumeContactMemorySync('tascal-rebind');
    throw error;
  }
}

/**
 * Completes the pending rebind, if there is one, by sending its code to the server. Resolves to the
 * id of the account for which the code was created, or to null if no rebind is pending. Rejects if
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
