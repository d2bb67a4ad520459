import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { queryClient } from '@/core/query';
import { loginTypeAtom, readStoredJson, STORAGE_KEYS, store } from '@/core/state';
import { LoginType } from '@/model';
import { clearAllStorage, forgetTokens } from './clearAllStorage';
import { startOver } from './startOver';

/** How the user signed in last, which the sign-in screen points out. */
export function readLoginType(): LoginType | null {
  const stored = readStoredJson<LoginType | null>(STORAGE_KEYS.LOGIN_TYPE, null);
  return stored && Object.values(LoginType).includes(stored) ? stored : null;
}

/** Clears the session without a backup and shows the sign-in screen. It never rejects. */
export async function resetSession(loginType = readLoginType()): Promise<void> {
  const token = apiClient.getToken();
  // The clean-up itself takes the token; any other one is of a newer session.
  const isReplaced = () => ![null, token].includes(apiClient.getToken());
  try {
    await clearAllStorage({ force: true });
  } catch (error) {
    logger.error('重置会话时清理存储失败:', error);
    if (!isReplaced()) await forgetTokens();
  }
  if (isReplaced()) return;
  queryClient.clear();
  store.set(loginTypeAtom, loginType);
  // eslint-disable-next-line house/no-late-steps -- Nothing of the session is left on any screen.
  startOver('/setting/sign-in');
}
