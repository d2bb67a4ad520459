import { LoginType, type UserProfile } from '@/model';

/**
 * Only accounts that were created before this time can be linked to the user's account in the
 * sibling app (Tascal) at the next sign-in. Users of newer accounts can enter a code from Tascal
 * instead.
 */
export const TASCAL_REBIND_CUTOFF = Date.parse('2026-07-10T11:30:00+08:00');

/** Timestamps below this value are in seconds, not in milliseconds. */
const MIN_TIMESTAMP_READ_AS_MILLISECONDS = 1_000_000_000_000;

/** The server links accounts only when the user signs in with one of these methods. */
const LOGIN_TYPES_WITH_REBIND: readonly (LoginType | null)[] = [LoginType.APPLE, LoginType.PHONE];

function parseCreationTime(createdAt: UserProfile['createdAt']): number {
  if (typeof createdAt !== 'number') return Date.parse(createdAt ?? '');
  return createdAt < MIN_TIMESTAMP_READ_AS_MILLISECONDS ? createdAt * 1000 : createdAt;
}

/**
 * Whether this account can be linked to the user's account in Tascal, the sibling app. `uid2` is
 * the user's id in Tascal. If `uid2` is set, the accounts are already linked.
 */
export const shouldPrepareTascalRebind = (
  createdAt: UserProfile['createdAt'],
  uid2: string | undefined,
  loginType: LoginType | null,
): boolean =>
  !uid2 &&
  LOGIN_TYPES_WITH_REBIND.includes(loginType) &&
  parseCreationTime(createdAt) < TASCAL_REBIND_CUTOFF;
