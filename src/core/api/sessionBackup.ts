import { createCrashSafeBackupStorage } from '@/platform/durable-storage';
import { getStringOrEmpty, toObjectOrEmpty, tryParse } from '../app/json';
import { getUserId } from '../profile/storedIds';
import {
  getRefreshToken,
  getToken,
  readStoredSignInDetailsJson,
  setStoredSignInDetails,
} from './storedTokens';

/*
 * Browsers write the key-value store to the disk only some seconds later. So a crash can revert the
 * stored session to an older state, and undo a sign-in, a token refresh or a sign-out. This file
 * keeps a second copy of the session, the backup, which survives a crash.
 */

/**
 * Describes how the user has signed in. These are only the fields that this file reads.
 * `UnfinishedSignIn` is the complete type.
 */
export interface StoredSignInDetails {
  reply: { profile: { uid: string } };
}

interface BackedUpSession {
  accessToken: string;
  refreshToken: string;
  /** A `StoredSignInDetails` as JSON. Needed to repeat the sign-in if a crash has reverted it. */
  signInDetailsJson: string;
}

/** The sign-in, token refresh or sign-out that a browser crash has undone. */
export type SignInOrSignOutLostInCrash =
  { kind: 'nothing' } | { kind: 'signOut' } | { kind: 'session'; session: BackedUpSession };

const sessionBackup = createCrashSafeBackupStorage('session');

/**
 * Increases each time the stored session changes. If this happens while the backup is being read,
 * the backup is outdated.
 */
let changeCount = 0;

/**
 * Copies the stored session to the crash-safe backup, or records there that nobody is signed in.
 * Call this after each change of the session, and after its removal. Resolves when the backup is on
 * the disk. Never rejects.
 */
export function backUpSession(): Promise<void> {
  changeCount += 1;
  const accessToken = getToken();
  if (!accessToken) return sessionBackup.writeCopy(null);
  // In the backup, the sign-in details are named "origin". Do not rename this field, because
  // installed apps have stored such backups.
  const fields = {
    accessToken,
    refreshToken: getRefreshToken(),
    origin: readStoredSignInDetailsJson(),
  };
  return sessionBackup.writeCopy(JSON.stringify(fields));
}

export function storeAndBackUpSignInDetails(detailsJson: string): void {
  setStoredSignInDetails(detailsJson);
  void backUpSession();
}

/**
 * Parses a backup. Returns undefined if a field is missing, because the session cannot be restored
 * without it.
 *
 * The sign-in details are missing if the user signed in before the app stored them. Such users
 * rarely need the backup: after a crash, the browser still has the previous refresh token, which
 * the server usually accepts as well.
 */
function parseBackup(text: string): BackedUpSession | undefined {
  const fields = toObjectOrEmpty(tryParse(text));
  const session: BackedUpSession = {
    accessToken: getStringOrEmpty(fields.accessToken),
    refreshToken: getStringOrEmpty(fields.refreshToken),
    signInDetailsJson: getStringOrEmpty(fields.origin),
  };
  return Object.values(session).every(Boolean) ? session : undefined;
}

/** Finds out what a crash has undone, by comparing the stored session with the backup. */
export async function readSignInOrSignOutLostInCrash(): Promise<SignInOrSignOutLostInCrash> {
  const countBefore = changeCount;
  const newerBackup = await sessionBackup.readNewerCopy();
  const isStoredSessionUpToDate = !newerBackup || changeCount !== countBefore;
  if (isStoredSessionUpToDate) return { kind: 'nothing' };
  const wasSignedOut = newerBackup.value === null;
  if (wasSignedOut) return { kind: 'signOut' };
  const session = parseBackup(newerBackup.value);
  return session ? { kind: 'session', session } : { kind: 'nothing' };
}

/**
 * Whether the backup belongs to the user who is signed in after a browser crash. If so, the crash
 * has only undone a token refresh. If not, the crash has undone a sign-in to another account.
 */
export function isBackupOfSignedInUser({ signInDetailsJson }: BackedUpSession): boolean {
  const { reply } = toObjectOrEmpty(tryParse(signInDetailsJson)) as Partial<StoredSignInDetails>;
  const userId = reply?.profile?.uid;
  return !!userId && userId === getUserId();
}
