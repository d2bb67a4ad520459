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
import { getUserId, refetchProfile } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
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

/**
 * Links the signed-in account to the Tascal account that has created `code`. This cannot be undone,
 * and each code works only once.
 */
async function linkAccounts(code: string, session: AbortSignal): Promise<void> {
  try {
    await verifyTascalCode(code);
  } catch (error) {
    throwIfAborted(session);
    // The server may have linked the accounts, although the response was lost. Only users without a
    // linked Tascal account can enter a code. So if the profile has a `uid2` now, ignore the error.
    const { uid2 } = await refetchProfile();
    if (!uid2) throw error;
  }
}

/** Links the accounts, replaces the data on this device, and opens the main screen. */
async function linkAccountsAndLoadData(code: string, session: AbortSignal): Promise<void> {
  const accountId = getUserId();
  if (!accountId) throw new UserFacingError('请先登录');
  /** Waits for a step. Rejects if the account is no longer signed in. */
  const runStep = async <Result>(step: Promise<Result>): Promise<Result> => {
    const result = await rejectIfAborted(session, step);
    if (getUserId() !== accountId) throw new UserFacingError(MOVE_FAILED_TEXT);
    return result;
  };

  await runStep(linkAccounts(code, session));
  toast.success(i18n.t('验证成功'), ACCOUNT_TOAST_OPTIONS);
  // Let all screens show the linked Tascal account.
  await runStep(refetchProfile());

  // Restore the moments (posts) of the Tascal account before deleting the old data. If the restore
  // rejects, nothing is deleted.
  const restoreOutcome = await runStep(restoreMomentsFromNewestBackup(accountId));
  const areMomentsRestored = restoreOutcome === 'restored';
  deleteLocalData({ keepsMoments: areMomentsRestored });

  // Load the new roles. If this fails, the device has no roles until the next start of the app.
  const isReady = await runStep(checkAuth({ skipMigrate: true, discardOrphanLocalContacts: true }));
  if (!isReady) throw new UserFacingError(MOVE_FAILED_TEXT);
  if (areMomentsRestored) toast.success(i18n.t('迁移成功'), ACCOUNT_TOAST_OPTIONS);
  void queryClient.invalidateQueries({ queryKey: [queryKeys.userContacts] });
  appEvents.emit(EVENTS.DATABASE_REINIT);
  // eslint-disable-next-line house/no-late-steps -- All screens still show the former account.
  openScreenAndCloseOthers('/(tabs)');
}

/**
 * Links the signed-in account to the user's account in Tascal, the sibling app, whose data replaces
 * the signed-in account's data. Shows errors to the user, and never rejects.
 *
 * If the new data cannot be loaded, the accounts stay linked: the next start of the app loads the
 * roles, and the user can import the moments (posts) on the backup screen.
 */
export async function moveAccountFromTascal(code: string): Promise<void> {
  const session = getSessionSignal();
  try {
    await linkAccountsAndLoadData(code, session);
  } catch (error) {
    // After a sign-out, do not show an error on the sign-in screen.
    if (session.aborted) return;
    logger.error('Tascal migration failed:', error);
    // Only failed requests and `UserFacingError` have a user-friendly message. For all other
    // errors, show a general message.
    const hasUserFacingText = isApiFailure(error) || error instanceof UserFacingError;
    if (hasUserFacingText) showSignInError(error);
    else showErrorToast(error, i18n.t(MOVE_FAILED_TEXT));
  }
}
