import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { LoginType, type UserProfile } from '@/model';
import { pauseAndDrainContactMemorySync, resumeContactMemorySync } from '@/roles';
import { generateTascalCode, verifyTascalCode } from './bindApi';

/** An account that is to be joined with one of the sibling app at the next sign-in. */
interface TascalRebindState {
  /** A join that failed is not tried again: its user would be signed out for it for ever. */
  status: 'pending' | 'failed';
  code: string;
  sourceUserId: string;
}

/** 20 days. */
export const TASCAL_REBIND_CODE_TTL_SECONDS = 1_728_000;
/** Only accounts that are older than this one moment are joined. */
export const TASCAL_REBIND_CUTOFF = Date.parse('2026-07-10T11:30:00+08:00');

/** Times below this one are in seconds. */
const FIRST_MILLISECONDS = 1_000_000_000_000;

/** Only these sign-ins ask for the waiting code. */
const REBINDING: readonly (LoginType | null)[] = [LoginType.APPLE, LoginType.PHONE];

type CreationTime = UserProfile['createdAt'];

function toTime(createdAt: CreationTime): number {
  if (typeof createdAt !== 'number') return Date.parse(createdAt ?? '');
  return createdAt < FIRST_MILLISECONDS ? createdAt * 1000 : createdAt;
}

/** Whether the account is an old one that was never joined. */
export const shouldPrepareTascalRebind = (
  createdAt: CreationTime,
  uid2: string | undefined,
  loginType: LoginType | null,
): boolean => !uid2 && REBINDING.includes(loginType) && toTime(createdAt) < TASCAL_REBIND_CUTOFF;

function readState(): TascalRebindState | null {
  const stored = readStoredJson<Partial<TascalRebindState> | null>(
    STORAGE_KEYS.TASCAL_REBIND_MIGRATION,
    null,
  );
  return stored?.code && stored.sourceUserId ? (stored as TascalRebindState) : null;
}

const writeState = (state: TascalRebindState): void =>
  SyncStorage.setItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION, JSON.stringify(state));

const forgetState = (): void => SyncStorage.removeItem(STORAGE_KEYS.TASCAL_REBIND_MIGRATION);

/** What waits for the next sign-in. */
export function getTascalRebindMigrationState(): TascalRebindState | null {
  const state = readState();
  return state?.status === 'pending' ? state : null;
}

/** Gets an old account ready to be joined. It answers nothing where that does not apply. */
export async function prepareTascalRebindMigration(
  sourceUserId: string,
  createdAt: CreationTime,
  uid2: string | undefined,
  loginType: LoginType | null,
): Promise<TascalRebindState | null> {
  const stored = readState();
  const isOwn = stored?.sourceUserId === sourceUserId;
  const hasFailed = isOwn && stored?.status === 'failed';
  if (!sourceUserId || hasFailed || !shouldPrepareTascalRebind(createdAt, uid2, loginType)) {
    resumeContactMemorySync('tascal-rebind');
    if (isOwn && (uid2 || loginType === LoginType.GOOGLE)) forgetState();
    return null;
  }
  try {
    await rejectIfAborted(getSessionSignal(), pauseAndDrainContactMemorySync('tascal-rebind'));
    const { code } = await generateTascalCode(TASCAL_REBIND_CODE_TTL_SECONDS);
    const state: TascalRebindState = { status: 'pending', code, sourceUserId };
    writeState(state);
    return state;
  } catch (error) {
    resumeContactMemorySync('tascal-rebind');
    throw error;
  }
}

/** Joins the accounts, and answers the id of the one that asked for it. */
export async function verifyPendingTascalRebindMigration(): Promise<string | null> {
  const state = getTascalRebindMigrationState();
  if (!state) return null;
  try {
    await verifyTascalCode(state.code);
  } catch (error) {
    writeState({ ...state, status: 'failed' });
    throw error;
  }
  forgetState();
  return state.sourceUserId;
}
