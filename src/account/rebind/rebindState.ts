import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { LoginType, type UserProfile } from '@/model';
import { pauseAndDrainContactMemorySync, resumeContactMemorySync } from '@/roles';
import { generateTascalCode, verifyTascalCode } from './bindApi';

/**
 * An old account that will be joined with an account of the sibling app when its user signs in
 * again.
 */
interface TascalRebindState {
  /** "failed" prevents a second attempt, because each attempt requires the user to sign out. */
  status: 'pending' | 'failed';
  code: string;
  sourceUserId: string;
}

export const TASCAL_REBIND_CODE_TTL_SECONDS = 1_728_000;
/** Accounts created at this time or later are never joined. */
export const TASCAL_REBIND_CUTOFF = Date.parse('2026-07-10T11:30:00+08:00');

/** Timestamps below this value are in seconds, not in milliseconds. */
const MIN_MILLISECOND_TIMESTAMP = 1_000_000_000_000;

/** Only a sign-in with these methods can join accounts. */
const REBIND_LOGIN_TYPES: readonly (LoginType | null)[] = [LoginType.APPLE, LoginType.PHONE];

type CreationTime = UserProfile['createdAt'];

function toTimestamp(createdAt: CreationTime): number {
  if (typeof createdAt !== 'number') return Date.parse(createdAt ?? '');
  return createdAt < MIN_MILLISECOND_TIMESTAMP ? createdAt * 1000 : createdAt;
}

/** Whether the account is old enough to be joined, and has not been joined yet. */
export const shouldPrepareTascalRebind = (
  createdAt: CreationTime,
  uid2: string | undefined,
  loginType: LoginType | null,
): boolean =>
  !uid2 && REBIND_LOGIN_TYPES.includes(loginType) && toTimestamp(createdAt) < TASCAL_REBIND_CUTOFF;

function readRebindState(): TascalRebindState | null {
  const stored = readStoredJson<Partial<TascalRebindState> | null>(
    STORAGE_KEYS.TASCAL_REBIND_MIGRATION,
    null,
  );
  return stored?.code && stored.sourceUserId ? (stored as TascalRebindState) : null;
}

const writeRebindState = (state: TascalRebindState): void =>
  SyncStorage.setItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION, JSON.stringify(state));

const clearRebindState = (): void => SyncStorage.removeItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION);

/**
 * Returns the account that will be joined at the next sign-in, or null if no account will be
 * joined.
 */
export function getTascalRebindMigrationState(): TascalRebindState | null {
  const state = readRebindState();
  return state?.status === 'pending' ? state : null;
}

/**
 * Creates a code for joining an old account, and stores it for the next sign-in. Until then, pauses
 * the upload of the account's memories. Resolves to null if the account cannot be joined.
 */
export async function prepareTascalRebindMigration(
  sourceUserId: string,
  createdAt: CreationTime,
  uid2: string | undefined,
  loginType: LoginType | null,
): Promise<TascalRebindState | null> {
  const stored = readRebindState();
  const isOfThisAccount = stored?.sourceUserId === sourceUserId;
  const hasFailed = isOfThisAccount && stored?.status === 'failed';
  const canJoin =
    !!sourceUserId && !hasFailed && shouldPrepareTascalRebind(createdAt, uid2, loginType);
  if (!canJoin) {
    resumeContactMemorySync('tascal-rebind');
    // The account is already joined, or its user signs in with Google, which cannot join accounts.
    if (isOfThisAccount && (uid2 || loginType === LoginType.GOOGLE)) clearRebindState();
    return null;
  }
  try {
    await rejectIfAborted(getSessionSignal(), pauseAndDrainContactMemorySync('tascal-rebind'));
    const { code } = await generateTascalCode(TASCAL_REBIND_CODE_TTL_SECONDS);
    const state: TascalRebindState = { status: 'pending', code, sourceUserId };
    writeRebindState(state);
    return state;
  } catch (error) {
    resumeContactMemorySync('tascal-rebind');
    throw error;
  }
}

/**
 * Joins the accounts if a preparation was stored. Resolves to the id of the account that was signed
 * in during the preparation, or to null if there was no preparation.
 */
export async function verifyPendingTascalRebindMigration(): Promise<string | null> {
  const state = getTascalRebindMigrationState();
  if (!state) return null;
  try {
    await verifyTascalCode(state.code);
  } catch (error) {
    writeRebindState({ ...state, status: 'failed' });
    throw error;
  }
  clearRebindState();
  return state.sourceUserId;
}
