import { isApiFailure, showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { STORAGE_KEYS } from '@/core/state';
import type { UserProfile } from '@/model';
import { toast } from '@/platform/toast';
import { startOver } from '@/session';
import { restoreFromCloud } from '../afterSignIn/cloudBackup';
import { checkAuth } from '../auth/checkAuth';
import { API_ERROR_TOAST, showSignInError, UserFacingError } from '../auth/failures';
import { verifyTascalCode } from './bindApi';
import { deleteLocalData } from './deleteLocalData';

const MOVE_FAILED_TEXT = '迁移失败';

function assertSignedIn(accountId: string): void {
  if (getUserId() !== accountId) throw new UserFacingError(MOVE_FAILED_TEXT);
}

async function moveAccountData(
  code: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<void> {
  await verifyTascalCode(code);
  toast.success(i18n.t('验证成功'), API_ERROR_TOAST);
  const { id } = await reloadProfile();
  if (!id) throw new UserFacingError('请先登录');
  assertSignedIn(id);

  // Restore the moments of the new account before the old moments are deleted.
  const restoreOutcome = await restoreFromCloud(id, true);
  const isRestored = restoreOutcome === 'restored';
  assertSignedIn(id);
  deleteLocalData(isRestored ? [STORAGE_KEYS.MOMENTS] : []);
  if (isRestored) toast.success(i18n.t('迁移成功'), API_ERROR_TOAST);

  const isReady = await checkAuth({ skipMigrate: true, discardOrphanLocalContacts: true });
  if (!isReady) throw new UserFacingError(MOVE_FAILED_TEXT);
  assertSignedIn(id);
  void queryClient.invalidateQueries({ queryKey: [queryKeys.userContacts] });
  appEvents.emit(EVENTS.DATABASE_REINIT);
  // eslint-disable-next-line house/no-late-steps -- All screens still show the former account.
  startOver('/(tabs)');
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
    await moveAccountData(code, reloadProfile);
  } catch (error) {
    logger.error('Tascal migration failed:', error);
    if (isApiFailure(error) || error instanceof UserFacingError) showSignInError(error);
    else showErrorToast(error, i18n.t(MOVE_FAILED_TEXT));
  }
}
