import { getUserId } from '@/core/profile';
import { queryClient } from '@/core/query';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { clearSessionData } from '@/session';
import { shouldKeepLocalData } from '../afterSignIn/legacyDataMigration';
import { restoreMoments } from '../afterSignIn/restoreMoments';
import { linkSiblingAppAccountOncePerSignIn } from '../rebind/linkSiblingAppAccount';
import { beginRegistration } from '../register/registration';
import type { SignInDetailsWithTokens, SignInMethod } from './authApi';
import type { NewSession } from './NewSession';
import { trackLoginSucceeded } from './trackLogin';
import { clearUnfinishedSignIn, storeUnfinishedSignIn } from './unfinishedSignIn';

/** The result of replacing the previous account's data on this device. */
export interface AccountSwitchResult {
  /** Whether the account was linked to the user's account in Tascal, the sibling app. */
  isRebound: boolean;
  /** Whether the device has moments that are not in the cloud yet. */
  needsBackup: boolean;
}

/**
 * Deletes the previous user's data from this device, after saving what the server does not have. If
 * `isSignedIn` returns false by then, because the new user has cancelled the sign-in, deletes
 * nothing and rejects.
 */
async function deletePreviousAccountData(isSignedIn: () => boolean): Promise<void> {
  await clearSessionData({ force: true }, isSignedIn);
  queryClient.clear();
}

/**
 * Deletes the previous account's data from this device, and restores the new account's moments
 * (posts). The caller then loads the profile and the roles. If a step fails or the session ends,
 * signs the new account out and rejects.
 *
 * If the app closes before the last step, its next start repeats all steps with the stored sign-in
 * details. So each step must be repeatable.
 */
export async function switchDeviceToAccount(
  method: SignInMethod,
  reply: SignInDetailsWithTokens,
  session: NewSession,
): Promise<AccountSwitchResult> {
  const { isSignUp, givenName, profile } = reply;
  try {
    // `NewSession.begin` may have stored the sign-in details already. Store them again, because the
    // backup for browser crashes can contain them only after the tokens are stored.
    storeUnfinishedSignIn({ method, reply });
    const isRebound = await session.rejectIfEnded(
      linkSiblingAppAccountOncePerSignIn(method, reply),
    );
    // Store `isRebound` in case the app restarts during the sign-in. The server links the accounts
    // only once, so the app could not get this result again.
    storeUnfinishedSignIn({ method, reply: { ...reply, isRebound } });

    if (getUserId() !== profile.uid) {
      // Keep the data of an early app version, which had no accounts. `migrateLocalDataToServer`
      // later moves this data to the new account.
      const isMigrated = await session.rejectIfEnded(shouldKeepLocalData());
      if (!isMigrated) await session.rejectIfEnded(deletePreviousAccountData(session.isSignedIn));
    }
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, profile.uid);

    // Analytics counts each sign-in that the server has accepted, even if the next step fails.
    trackLoginSucceeded(method, isSignUp);
    const isNew = isSignUp && !isRebound;
    if (isNew) beginRegistration(givenName);
    const { needsBackup } = await session.rejectIfEnded(restoreMoments(profile.uid, { isNew }));
    clearUnfinishedSignIn();
    return { isRebound, needsBackup };
  } catch (error) {
    // The account's moments may not be restored yet. If the user stayed signed in, the app would
    // later upload a backup without them.
    session.undo();
    throw error;
  }
}
