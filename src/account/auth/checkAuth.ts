import {
  apiClient,
  checkIsLoggedIn,
  getServerError,
  isRefreshFailureHandled,
  SERVER_ERROR_TEXT,
  showErrorToast,
} from '@/core/api';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { isConnected } from '@/platform/network';
import { clearSessionAndShowSignIn } from '@/session';
import { openSignInScreen } from '../sign-in/openSignInScreen';
import { isSessionExpiredError } from './failures';
import { loadAccount, type LoadAccountOptions } from './loadAccount';

/**
 * Shows an error toast, and lets the screens show the roles (AI characters) that are stored on this
 * device. Leave out `error` if the device is offline.
 */
function showErrorAndUseLocalData(error?: unknown): void {
  // Screens wait for this event before they show the stored roles.
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  const hasResponse = getServerError(error).status > 0;
  showErrorToast(error, i18n.t(hasResponse ? SERVER_ERROR_TEXT : '网络连接失败，请检查网络设置'));
}

/**
 * Signs the user out if the server no longer accepts the session. After all other errors, the app
 * continues with the data on the device.
 */
async function signOutOrUseLocalData(
  error: unknown,
  logLabel: string,
  signal: AbortSignal,
): Promise<void> {
  const isOnline = await isConnected();
  // Do nothing if the API client is already signing the user out, or if the session has ended.
  if (isRefreshFailureHandled(error) || signal.aborted) return;
  // While offline, keep even an expired session, because the user could not sign in again.
  if (isOnline && isSessionExpiredError(error)) {
    await clearSessionAndShowSignIn();
    return;
  }
  logger.error(logLabel, error);
  showErrorAndUseLocalData(error);
}

/**
 * Refreshes the session's tokens and loads the account, or opens the sign-in screen if there is no
 * valid session. Shows errors to the user, and resolves to whether all steps have succeeded.
 * Rejects only if the tokens of an expired session cannot be deleted.
 */
export async function checkAuth(options: LoadAccountOptions = {}): Promise<boolean> {
  if (!checkIsLoggedIn()) {
    openSignInScreen();
    return false;
  }
  const signal = getSessionSignal();
  const isOnline = await isConnected();
  if (signal.aborted) return false;
  if (!isOnline) {
    showErrorAndUseLocalData();
    return false;
  }
  try {
    await apiClient.refresh();
  } catch (error) {
    await signOutOrUseLocalData(error, '刷新登录态失败:', signal);
    return false;
  }
  try {
    await loadAccount(options, signal);
  } catch (error) {
    await signOutOrUseLocalData(error, '登录态初始化失败:', signal);
    return false;
  }
  return !signal.aborted;
}
