import { isApiFailure, showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import {
  appEvents,
  EVENTS,
  getSessionSignal,
  rejectIfAborted,
  throwIfAborted,
} from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import type { UserProfile } from '@/model';
import { toast } from '@/platform/toast';
import { openScreenAndCloseOthers } from '@/session';
import { restoreMomentsFromNewestBackup } from '../afterSignIn/cloudBackup';
import { checkAuth } from '../auth/checkAuth';
import { ACCOUNT_TOAST_OPTIONS, showSignInError, UserFacingError } from '../auth/failures';
import { verifyTascalCode } from './bindApi';
import { deleteLocalData } from './deleteLocalData';

/*
 * Two accounts take part in a move:
 * - the account that is signed in on this device. It stays signed in, and keeps its id.
 * - the user's account in Tascal, the sibling app. `uid2` in the profile is its id there.
 *
 * When the accounts are linked, the server replaces the data of the signed-in account with the data
 * of the Tascal account. Afterwards, this device must load the new data.
 */

const MOVE_FAILED_TEXT = '迁移失败';

function assertAccountSignedIn(accountId: string): void {
  if (getUserId() !== accountId) throw new UserFacingError(MOVE_FAILED_TEXT);
}

/**
 * Links the signed-in account to the Tascal account that has created `code`. This cannot be undone,
 * and each code works only once. Resolves to the id of the signed-in account.
 */
async function linkSiblingAppAccountByCode(
  code: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<string> {
  const signal = getSessionSignal();
  try {
    await verifyTascalCode(code);
  } catch (error) {
    throwIfAborted(signal);
    // The server may have linked the accounts even though the request failed, for example because
    // the response was lost. To find out, reload the profile. Only users whose profile has no
    // `uid2` (the id of a linked Tascal account) can enter a code. So if the profile has a `uid2`
    // now, the accounts were linked, and the error can be ignored.
    const { uid2 } = await rejectIfAborted(signal, reloadProfile());
    if (!uid2) throw error;
  }
  toast.success(i18n.t('验证成功'), ACCOUNT_TOAST_OPTIONS);
  // Linking the accounts has changed the profile, so load it again.
  const { id: accountId } = await reloadProfile();
  if (!accountId) throw new UserFacingError('请先登录');
  assertAccountSignedIn(accountId);
  return accountId;
}

/**
 * Replaces the signed-in account's old data on this device with the data from Tascal, and opens the
 * main screen. Call this after the accounts were linked.
 */
async function replaceLocalDataWithServerData(accountId: string): Promise<void> {
  // Restore the moments (posts) of the Tascal account before deleting the signed-in account's old
  // data. If the restore fails, for example because all backups are corrupt, the old data is kept.
  const outcome = await restoreMomentsFromNewestBackup(accountId);
  assertAccountSignedIn(accountId);
  const areMomentsRestored = outcome === 'restored';
  // Delete the old data, but keep the moments if they were just restored.
  deleteLocalData({ keepsMoments: areMomentsRestored });

  // Load the new roles. If this fails, the device has no roles until the app loads them later.
  const isReady = await checkAuth({ skipMigrate: true, discardOrphanLocalContacts: true });
  if (!isReady) throw new UserFacingError(MOVE_FAILED_TEXT);
  assertAccountSignedIn(accountId);
  if (areMomentsRestored) toast.success(i18n.t('迁移成功'), ACCOUNT_TOAST_OPTIONS);
  void queryClient.invalidateQueries({ queryKey: [queryKeys.userContacts] });
  appEvents.emit(EVENTS.DATABASE_REINIT);
  // eslint-disable-next-line house/no-late-steps -- All screens still show the former account.
  openScreenAndCloseOthers('/(tabs)');
}

/**
 * Replaces the signed-in account's data with the data of the user's account in Tascal, the sibling
 * app. `code` comes from Tascal. Shows errors to the user, and never rejects.
 *
 * If the accounts are linked, but the data cannot be loaded now, the app loads the data later.
 */
export async function moveAccountFromTascal(
  code: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<void> {
  const signal = getSessionSignal();
  try {
    const accountId = await linkSiblingAppAccountByCode(code, reloadProfile);
    await replaceLocalDataWithServerData(accountId);
  } catch (error) {
    // After a sign-out, do not show an error on the sign-in screen.
    if (signal.aborted) return;
    logger.error('Tascal migration failed:', error);
    // Only failed requests and `UserFacingError` have a user-friendly message. For all other
    // errors, show a general message.
    const hasUserFacingText = isApiFailure(error) || error instanceof UserFacingError;
    if (hasUserFacingText) showSignInError(error);
    else showErrorToast(error, i18n.t(MOVE_FAILED_TEXT));
  }
}
