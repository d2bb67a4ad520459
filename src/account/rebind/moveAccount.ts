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
import { openAsOnlyScreen } from '@/session';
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
async function joinAccounts(
  code: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<string> {
  const signal = getSessionSignal();
  try {
    await verifyTascalCode(code);
  } catch (error) {
    throwIfAborted(signal);
    // The accounts may be joined although the response was lost. The server then rejects the code if
    // the user tries again. In both cases, the profile contains the id of the joined account.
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
async function switchToJoinedAccount(id: string): Promise<void> {
  // First restore the joined account's moments. If all of its backups are corrupt, this rejects,
  // and the user keeps the old moments.
  const outcome = await importNewestBackup(id);
  assertAccountSignedIn(id);
  const areMomentsRestored = outcome === 'restored';
  // Delete the former roles and memories. The restored moments have already replaced the former
  // moments. If the joined account has no moments, also delete the former moments.
  deleteLocalData({ keepsMoments: areMomentsRestored });
  if (areMomentsRestored) toast.success(i18n.t('迁移成功'), API_ERROR_TOAST);

  const isReady = await checkAuth({ skipMigrate: true, discardOrphanLocalContacts: true });
  if (!isReady) throw new UserFacingError(MOVE_FAILED_TEXT);
  assertAccountSignedIn(id);
  void queryClient.invalidateQueries({ queryKey: [queryKeys.userContacts] });
  appEvents.emit(EVENTS.DATABASE_REINIT);
  // eslint-disable-next-line house/no-late-steps -- All screens still show the former account.
  openAsOnlyScreen('/(tabs)');
}

/**
 * Moves the account that has created the code in the sibling app into this account. Shows the
 * result. Never rejects. There are three possible results:
 * - The accounts are joined, and this device has the data of the joined account.
 * - The accounts are joined, but their data could not be loaded completely. Later, the next start of
 *   the app loads the roles (AI characters), and the next sign-in loads the moments (posts).
 * - The accounts could not be joined, and no data has changed.
 */
export async function moveAccount(
  code: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<void> {
  try {
    const id = await joinAccounts(code, reloadProfile);
    await switchToJoinedAccount(id);
  } catch (error) {
    logger.error('Tascal migration failed:', error);
    // Only the errors of requests, and those written for the user, have a text that helps the user.
    const hasUserFacingText = isApiFailure(error) || error instanceof UserFacingError;
    if (hasUserFacingText) showSignInError(error);
    else showErrorToast(error, i18n.t(MOVE_FAILED_TEXT));
  }
}
