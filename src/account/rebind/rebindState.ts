import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { LoginType, type UserProfile } from '@/model';
import { pauseAndDrainContactMemorySync, resumeContactMemorySync } from '@/roles';
import { generateTascalCode, verifyTascalCode } from './bindApi';

/*
 * Old accounts are joined with an account of the sibling app, which is called Tascal. This needs
 * three steps:
 * 1. `prepareTascalRebindMigration` creates a code while the user is signed in.
 * 2. The user signs in again.
 * 3. `verifyPendingTascalRebindMigration` sends the code, which joins the accounts.
 */

/** The stored state of joining an old account with an account of the sibling app. */
interface AccountJoinState {
  /**
   * "failed" means that the accounts could not be joined. The app does not try it again, because
   * each attempt requires the user to sign out.
   */
  status: 'pending' | 'failed';
  code: string;
  /** The id of the account that was signed in when the code was created. */
  sourceUserId: string;
}

export const TASCAL_REBIND_CODE_TTL_SECONDS = 1_728_000;
/** Only accounts created before this time are joined with an account of the sibling app. */
export const TASCAL_REBIND_CUTOFF = Date.parse('2026-07-10T11:30:00+08:00');

/** Timestamps below this value are in seconds, not in milliseconds. */
const MIN_MILLISECOND_TIMESTAMP = 1_000_000_000_000;

/** The sign-in methods with which accounts can be joined. */
const JOINABLE_LOGIN_TYPES: readonly (LoginType | null)[] = [LoginType.APPLE, LoginType.PHONE];

type CreationTime = UserProfile['createdAt'];

function toMilliseconds(createdAt: CreationTime): number {
  if (typeof createdAt !== 'number') return Date.parse(createdAt ?? '');
  return createdAt < MIN_MILLISECOND_TIMESTAMP ? createdAt * 1000 : createdAt;
}

/**
 * Whether to prepare joining this account with an account of the sibling app. `uid2` is the id of
 * that account, if the accounts are already joined.
 */
export const shouldPrepareTascalRebind = (
  createdAt: CreationTime,
  uid2: string | undefined,
  loginType: LoginType | null,
): boolean =>
  !uid2 &&
  JOINABLE_LOGIN_TYPES.includes(loginType) &&
  toMilliseconds(createdAt) < TASCAL_REBIND_CUTOFF;

function readAccountJoinState(): AccountJoinState | null {
  const stored = readStoredJson<Partial<AccountJoinState> | null>(
    STORAGE_KEYS.TASCAL_REBIND_MIGRATION,
    null,
  );
  return stored?.code && stored.sourceUserId ? (stored as AccountJoinState) : null;
}

const storeAccountJoinState = (state: AccountJoinState): void =>
  SyncStorage.setItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION, JSON.stringify(state));

const deleteAccountJoinState = (): void =>
  SyncStorage.removeItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION);

/**
 * Returns the stored code for joining this account with an account of the sibling app. Returns null
 * if no code is stored, or if joining has already failed.
 */
export function getTascalRebindMigrationState(): AccountJoinState | null {
  const state = readAccountJoinState();
  return state?.status === 'pending' ? state : null;
}

/**
 * Cancels the preparation, because the account cannot be joined. Keeps the stored state "failed",
 * which prevents further attempts, unless the accounts are already joined or can never be joined.
 */
function cancelAccountJoin(
  isStateOfThisAccount: boolean,
  uid2: string | undefined,
  loginType: LoginType | null,
): void {
  // An earlier preparation may have paused the upload of the roles' memories. Continue that upload.
  resumeContactMemorySync('tascal-rebind');
  const isJoined = !!uid2;
  const canNeverJoin = loginType === LoginType.GOOGLE;
  if (isStateOfThisAccount && (isJoined || canNeverJoin)) deleteAccountJoinState();
}

/**
 * Prepares joining an old account with an account of the sibling app: creates a code, and stores
 * it. The next sign-in sends the code, which joins the accounts. Until then, the roles' memories
 * are not uploaded. Resolves to null if the account cannot be joined.
 */
export async function prepareTascalRebindMigration(
  sourceUserId: string,
  createdAt: CreationTime,
  uid2: string | undefined,
  loginType: LoginType | null,
): Promise<AccountJoinState | null> {
  const stored = readAccountJoinState();
  const isStateOfThisAccount = stored?.sourceUserId === sourceUserId;
  const hasFailed = isStateOfThisAccount && stored?.status === 'failed';
  const canJoin =
    !!sourceUserId && !hasFailed && shouldPrepareTascalRebind(createdAt, uid2, loginType);
  if (!canJoin) {
    cancelAccountJoin(isStateOfThisAccount, uid2, loginType);
    return null;
  }

  try {
    await rejectIfAborted(getSessionSignal(), pauseAndDrainContactMemorySync('tascal-rebind'));
    const { code } = await generateTascalCode(TASCAL_REBIND_CODE_TTL_SECONDS);
    const state: AccountJoinState = { status: 'pending', code, sourceUserId };
    storeAccountJoinState(state);
    return state;
  } catch (error) {
    resumeContactMemorySync('tascal-rebind');
    throw error;
  }
}

/**
 * Joins this account with an account of the sibling app, if `prepareTascalRebindMigration` has
 * stored a code. Resolves to the id of the account that has created the code, or to null if there
 * is no code. If joining fails, rejects, and the app never tries it again.
 */
export async function verifyPendingTascalRebindMigration(): Promise<string | null> {
  const state = getTascalRebindMigrationState();
  if (!state) return null;
  try {
    await verifyTascalCode(state.code);
  } catch (error) {
    storeAccountJoinState({ ...state, status: 'failed' });
    throw error;
  }
  deleteAccountJoinState();
  return state.sourceUserId;
}
