import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { queryClient } from '@/core/query';
import { loginTypeAtom, readStoredJson, STORAGE_KEYS, store } from '@/core/state';
import { LoginType } from '@/model';
import { clearAllStorage, removeTokens } from './clearAllStorage';
import { startOver } from './startOver';

/** Returns how the user last signed in. The sign-in screen marks that button. */
export function readLoginType(): LoginType | null {
  const stored = readStoredJson<LoginType | null>(STORAGE_KEYS.LOGIN_TYPE, null);
  return stored && Object.values(LoginType).includes(stored) ? stored : null;
}

/**
 * Clears the session without a backup and shows the sign-in screen. If somebody signs in meanwhile,
 * leaves the new session alone.
 */
export async function resetSession(loginType = readLoginType()): Promise<void> {
  const token = apiClient.getToken();
  const hasNewSession = () => {
    const currentToken = apiClient.getToken();
    return currentToken !== null && currentToken !== token;
  };
  try {
    await clearAllStorage({ force: true });
  } catch (error) {
    logger.error('重置会话时清理存储失败:', error);
    if (!hasNewSession()) await removeTokens();
  }
  if (hasNewSession()) return;
  queryClient.clear();
  store.set(loginTypeAtom, loginType);
  // eslint-disable-next-line house/no-late-steps -- No screen can keep showing the ended session.
  startOver('/setting/sign-in');
}
