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
 * Deletes the previous user's data from this device, unless `migrateLocalDataToServer` will move
 * the data to the new account.
 */
async function deletePreviousAccountData(session: NewSession): Promise<void> {
  const isKept = await session.rejectIfEnded(shouldKeepLocalData());
  if (isKept) return;
  // `clearSessionData` first saves the previous user's unsynced data. If the new user cancels the
  // sign-in in the meantime, `isSignedIn` returns false, and `clearSessionData` deletes nothing.
  await clearSessionData({ force: true }, session.isSignedIn);
  queryClient.clear();
}

/**
 * Prepares this device for the new account: deletes the previous account's data, and restores the
 * new account's moments (posts). The caller then loads the profile and the roles.
 *
 * If a step fails or the session ends, signs the new account out and rejects. If the app closes
 * before the last step, its next start repeats the steps.
 */
export async function switchDeviceToAccount(
  method: SignInMethod,
  reply: SignInDetailsWithTokens,
  session: NewSession,
): Promise<AccountSwitchResult> {
  const { isSignUp, givenName, profile } = reply;
  try {
    // `NewSession.begin` may have stored the sign-in already. Store it again now that its tokens are
    // stored, because this also backs it up, so that the app can repeat it after a browser crash.
    storeUnfinishedSignIn({ method, reply });
    const isRebound = await session.rejectIfEnded(
      linkSiblingAppAccountOncePerSignIn(method, reply),
    );
    // Store `isRebound` for a repeated sign-in, because the server links the accounts only once.
    storeUnfinishedSignIn({ method, reply: { ...reply, isRebound } });

    const isOtherAccount = getUserId() !== profile.uid;
    if (isOtherAccount) await session.rejectIfEnded(deletePreviousAccountData(session));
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
