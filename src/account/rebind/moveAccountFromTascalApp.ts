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
 * Joins this account with an account of the sibling app Tascal, which `code` identifies. This
 * cannot be undone, and each code works only once. Resolves to the id of the joined account.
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

/**
 * Two accounts were just joined. Replaces the data on this device with the data of the joined
 * account, and opens the main screen.
 */
async function switchToLinkedAccount(id: string): Promise<void> {
  // Restore the new account's moments (posts) before deleting the old account's data. If all
  // backups are corrupt, `importNewestBackup` rejects, and nothing is deleted.
  const outcome = await importNewestBackup(id);
  assertAccountSignedIn(id);
  const areMomentsRestored = outcome === 'restored';
  // Delete the data of the previous account. If moments were restored above, they belong to the new
  // account, so keep them.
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
 * Joins this account with the user's account in Tascal (the sibling app), and shows the data of
 * that account. `code` comes from Tascal. Shows errors to the user, and never rejects.
 *
 * If the accounts are joined, but the data cannot be loaded now, the app loads the data later.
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
