import { getSignInId } from '@/core/api/storedTokens';
import { removeSessionAndDeviceId } from '@/core/api/tokens';
import { logger } from '@/core/diagnostics';
import { queryClient } from '@/core/query';
import { atomStore, loginTypeAtom, readStoredJson, STORAGE_KEYS } from '@/core/state';
import { LoginType } from '@/model';
import { clearAllStorage, hasNewSignIn } from './clearAllStorage';
import { openScreenAndCloseOthers } from './openScreenAndCloseOthers';

/** Returns how the user last signed in, so that the sign-in screen can highlight that method. */
export function readLastLoginType(): LoginType | null {
  const stored = readStoredJson<LoginType | null>(STORAGE_KEYS.LOGIN_TYPE, null);
  return stored && Object.values(LoginType).includes(stored) ? stored : null;
}

/**
 * Deletes the session's data without a backup, and shows the sign-in screen. If the deletion fails,
 * removes at least the tokens. Does not change a new session that has begun in the meantime.
 */
export async function clearSessionAndShowSignIn(loginType = readLastLoginType()): Promise<void> {
  const signInId = getSignInId();
  try {
    await clearAllStorage({ force: true });
  } catch (error) {
    logger.error('重置会话时清理存储失败:', error);
    if (!hasNewSignIn(signInId)) await removeSessionAndDeviceId();
  }
  if (hasNewSignIn(signInId)) return;
  queryClient.clear();
  atomStore.set(loginTypeAtom, loginType);
  // eslint-disable-next-line house/no-late-steps -- No screen can keep showing the ended session.
  openScreenAndCloseOthers('/setting/sign-in');
}
