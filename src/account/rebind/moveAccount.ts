import { isApiFailure, showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { STORAGE_KEYS } from '@/core/state';
import type { UserProfile } from '@/model';
import { toast } from '@/platform/toast';
import { openAsOnlyScreen } from '@/session';
import { restoreFromCloud } from '../afterSignIn/cloudBackup';
import { checkAuth } from '../auth/checkAuth';
import { API_ERROR_TOAST, showSignInError, UserFacingError } from '../auth/failures';
import { verifyTascalCode } from './bindApi';
import { deleteLocalData } from './deleteLocalData';

const MOVE_FAILED_TEXT = '迁移失败';

function assertSignedIn(accountId: string): void {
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
  await verifyTascalCode(code);
  toast.success(i18n.t('验证成功'), API_ERROR_TOAST);
  const { id } = await reloadProfile();
  if (!id) throw new UserFacingError('请先登录');
  assertSignedIn(id);
  return id;
}

/**
 * Replaces the data on this device with the data of the joined account. If this fails, the accounts
 * stay joined: the next start of the app loads the roles, and the next sign-in loads the moments
 * (posts).
 */
async function loadJoinedAccount(id: string): Promise<void> {
  // First restore the joined account's moments. If all of its backups are corrupt, this rejects,
  // and the user keeps the old moments.
  const outcome = await restoreFromCloud(id, true);
  assertSignedIn(id);
  if (outcome === 'restored') {
    const keptKeys = [STORAGE_KEYS.MOMENTS];
    deleteLocalData(keptKeys);
    toast.success(i18n.t('迁移成功'), API_ERROR_TOAST);
  } else {
    // The joined account has no moments, so delete the old moments as well.
    deleteLocalData();
  }

  const isReady = await checkAuth({ skipMigrate: true, discardOrphanLocalContacts: true });
  if (!isReady) throw new UserFacingError(MOVE_FAILED_TEXT);
  assertSignedIn(id);
  void queryClient.invalidateQueries({ queryKey: [queryKeys.userContacts] });
  appEvents.emit(EVENTS.DATABASE_REINIT);
  // eslint-disable-next-line house/no-late-steps -- All screens still show the former account.
  openAsOnlyScreen('/(tabs)');
}

/**
 * Replaces this account's data with the data of the account that has created the code in the
 * sibling app. Shows the result. Never rejects.
 */
export async function moveAccount(
  code: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<void> {
  try {
    const id = await joinAccounts(code, reloadProfile);
    await loadJoinedAccount(id);
  } catch (error) {
    logger.error('Tascal migration failed:', error);
    if (isApiFailure(error) || error instanceof UserFacingError) showSignInError(error);
    else showErrorToast(error, i18n.t(MOVE_FAILED_TEXT));
  }
}
