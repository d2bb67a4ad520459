import { isApiFailure, tellOnce } from '@/core/api';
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
import { API_TOAST, ReadableError, tellFailure } from '../auth/failures';
import { verifyTascalCode } from './bindApi';
import { deleteLocalData } from './deleteLocalData';

const MOVE_FAILED = '迁移失败';

function assertSignedIn(accountId: string): void {
  if (getUserId() !== accountId) throw new ReadableError(MOVE_FAILED);
}

async function move(code: string, reloadProfile: () => Promise<UserProfile>): Promise<void> {
  await verifyTascalCode(code);
  toast.success(i18n.t('验证成功'), API_TOAST);
  const { id } = await reloadProfile();
  if (!id) throw new ReadableError('请先登录');
  assertSignedIn(id);

  // The moments that are here go only when those that replace them have come.
  const isRestored = await restoreFromCloud(id, true);
  assertSignedIn(id);
  deleteLocalData(isRestored ? [STORAGE_KEYS.MOMENTS] : []);
  if (isRestored) toast.success(i18n.t('迁移成功'), API_TOAST);

  const isReady = await checkAuth({ skipMigrate: true, discardOrphanLocalContacts: true });
  if (!isReady) throw new ReadableError(MOVE_FAILED);
  assertSignedIn(id);
  void queryClient.invalidateQueries({ queryKey: [queryKeys.userContacts] });
  appEvents.emit(EVENTS.DATABASE_REINIT);
  // eslint-disable-next-line house/no-late-steps -- Every screen shows the former account.
  startOver('/(tabs)');
}

/** Puts the sibling app's account, for which the code stands, in the place of this one. */
export async function moveAccount(
  code: string,
  reloadProfile: () => Promise<UserProfile>,
): Promise<void> {
  try {
    await move(code, reloadProfile);
  } catch (error) {
    logger.error('Tascal migration failed:', error);
    if (isApiFailure(error) || error instanceof ReadableError) tellFailure(error);
    else tellOnce(error, i18n.t(MOVE_FAILED));
  }
}
