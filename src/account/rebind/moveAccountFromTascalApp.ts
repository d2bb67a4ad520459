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
import { importNewestBackup } from '../afterSignIn/cloudBackup';
import { checkAuth } from '../auth/checkAuth';
import { API_ERROR_TOAST, showSignInError, UserFacingError } from '../auth/failures';
import { verifyTascalCode } from './bindApi';
import { deleteLocalData } from './deleteLocalData';

const MOVE_FAILED_TEXT = '迁移失败';

function assertAccountSignedIn(accountId: string): void {
  if (getUserId() !== accountId) throw new UserFacingError(MOVE_FAILED_TEXT);
}

/**
 * Joins this account with the account in the sibling app that has created the code. This cannot be
 * undone, and the code works only once. Resolves to the id of the joined account.
 */
async function linkTascalAppAccountByCode(
  code: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<string> {
  const signal = getSessionSignal();
  try {
    await verifyTascalCode(code);
  } catch (error) {
    throwIfAborted(signal);
    // The server may have joined the accounts although the request has failed, for example because
    // the response was lost. The profile then contains `uid2`, the id of the joined account.
    const { uid2 } = await rejectIfAborted(signal, reloadProfile());
    if (!uid2) throw error;
  }
  toast.success(i18n.t('验证成功'), API_ERROR_TOAST);
  // Joining the accounts has changed the profile, so load it again.
  const { id } = await reloadProfile();
  if (!id) throw new UserFacingError('请先登录');
  assertAccountSignedIn(id);
  return id;
}

/** Replaces the data on this device with the data of the joined account, and opens the tabs. */
async function switchToLinkedAccount(id: string): Promise<void> {
  // Restore the moments of the joined account before deleting the old data. If all backups are
  // corrupt, this call rejects, and the old moments stay.
  const outcome = await importNewestBackup(id);
  assertAccountSignedIn(id);
  const areMomentsRestored = outcome === 'restored';
  // Delete the data of the previous account. Keep restored moments, because they belong to the
  // joined account.
  deleteLocalData({ keepsMoments: areMomentsRestored });
  if (areMomentsRestored) toast.success(i18n.t('迁移成功'), API_ERROR_TOAST);

  const isReady = await checkAuth({ skipMigrate: true, discardOrphanLocalContacts: true });
  if (!isReady) throw new UserFacingError(MOVE_FAILED_TEXT);
  assertAccountSignedIn(id);
  void queryClient.invalidateQueries({ queryKey: [queryKeys.userContacts] });
  appEvents.emit(EVENTS.DATABASE_REINIT);
  // eslint-disable-next-line house/no-late-steps -- All screens still show the former account.
  openScreenAndCloseOthers('/(tabs)');
}

/**
 * Joins the user's account in Tascal (the sibling app), which has created the code, with this
 * account. Shows the result. Never rejects.
 * If the accounts are joined, but their data cannot be loaded now, the next start of the app loads
 * the roles, and the next sign-in loads the moments (posts).
 */
export async function moveAccountFromTascalApp(
  code: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<void> {
  try {
    const id = await linkTascalAppAccountByCode(code, reloadProfile);
    await switchToLinkedAccount(id);
  } catch (error) {
    logger.error('Tascal migration failed:', error);
    // Only failed requests and `UserFacingError` have a text that users understand. For all other
    // errors, show a general text.
    const hasUserFacingText = isApiFailure(error) || error instanceof UserFacingError;
    if (hasUserFacingText) showSignInError(error);
    else showErrorToast(error, i18n.t(MOVE_FAILED_TEXT));
  }
}
