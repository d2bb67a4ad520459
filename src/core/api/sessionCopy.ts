import { keepThroughCrashes } from '@/platform/durable-storage';
import { toFields, tryParse } from '../app/json';
import { getUserId } from '../profile/storedIds';
import { SyncStorage } from '../state/syncStorage';
import { getRefreshToken, getToken } from './storedTokens';

/** Outlives the sign-in, as long as its tokens. */
const ORIGIN_KEY = 'session_origin';

interface Session {
  accessToken: string;
  refreshToken: string;
  /** What the app noted of the sign-in. With the tokens, a crash takes back all that it brought. */
  origin: string;
}

const copy = keepThroughCrashes('session');

let changes = 0;

/** Called after each change. Resolves when the tokens are on the disk, or there no longer. */
export function copySession(): Promise<void> {
  changes += 1;
  const session: { [Part in keyof Session]: string | null } = {
    accessToken: getToken(),
    refreshToken: getRefreshToken(),
    origin: SyncStorage.getItem(ORIGIN_KEY),
  };
  return copy.write(session.accessToken && JSON.stringify(session));
}

export const getSessionOrigin = (): string | null => SyncStorage.getItem(ORIGIN_KEY);

export const setSessionOrigin = (origin: string | null): void =>
  origin ? SyncStorage.setItem(ORIGIN_KEY, origin) : SyncStorage.removeItem(ORIGIN_KEY);

/** Keeps how the session of the stored tokens began, for when a crash takes back what it brought. */
export function noteSessionOrigin(origin: string): void {
  setSessionOrigin(origin);
  void copySession();
}

/**
 * The session that a crash has taken from the key-value store; null when it has taken a sign-out, so
 * that the store has the former session again. Undefined when nothing is lost.
 */
export async function readLostSession(): Promise<Session | null | undefined> {
  const before = changes;
  const text = await copy.readNewer();
  // A sign-in that has begun meanwhile is newer than what was there, and not lost.
  if (changes !== before) return undefined;
  if (typeof text !== 'string') return text;
  const session = JSON.parse(text) as Session;
  // Without its origin nobody could tell what the next start has to bring back.
  return Object.values(session).every(Boolean) ? session : undefined;
}

/** Whether it is the stored session with newer tokens. What else was noted of its sign-in may change. */
export function isOfStoredUser({ origin }: Session): boolean {
  const { profile } = toFields(toFields(tryParse(origin)).reply);
  return toFields(profile).uid === getUserId();
}
