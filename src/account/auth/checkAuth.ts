import {
  apiClient,
  getServerError,
  isApiFailure,
  isRefreshFailureHandled,
  isRejectedByServer,
  SERVER_ERROR_TEXT,
  shouldResetSession,
  showErrorToast,
} from '@/core/api';
import { isTokenRefreshPath } from '@/core/api/paths';
import { initSdks, updateAdjustInfo } from '@/core/attribution';
import { prefetchCheckInCampaigns } from '@/core/campaigns';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getProfile, getUserId, sendOpenScreen } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { runSilentProductionHotUpdateOnce } from '@/core/updates';
import type { UserProfile } from '@/model';
import { isConnected } from '@/platform/network';
import { getCreatorMe } from '@/roles';
import { clearSessionAndShowSignIn } from '@/session';
import { migrateLocalDataToServer, shouldMigrateData } from '../afterSignIn/localProfile';
import { openSignInScreen } from '../sign-in/openSignInScreen';
import { updateContactsFromServer } from './sessionContacts';

export interface CheckAuthOptions {
  /**
   * Whether to skip the upload of the profile that an early app version may have stored on this
   * device.
   */
  skipMigrate?: boolean;
  skipInitContacts?: boolean;
  /** Deletes the roles (AI characters) that exist only on this device. */
  discardOrphanLocalContacts?: boolean;
}

/** Shows an error toast, and makes the screens show the roles that are stored on this device. */
function showErrorAndUseLocalData(error?: unknown): void {
  // Emit this event even after a failure. Screens wait for the event before they show the contacts
  // that are stored on the device.
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  const hasResponse = getServerError(error).status > 0;
  showErrorToast(error, i18n.t(hasResponse ? SERVER_ERROR_TEXT : '网络连接失败，请检查网络设置'));
}

/**
 * Whether an error means that the user must sign in again. Call this function only after the app
 * has tried to refresh the access token. Before that, the status 401 may only mean that the access
 * token has expired.
 */
function isSessionExpiredError(error: unknown): boolean {
  if (isRejectedByServer(error, [401])) return true;
  // Before a request, the app may have to refresh the tokens, and `error` can come from this
  // refresh. Without a refresh token, the app sends no request to refresh the tokens, so `error` is
  // not an API failure.
  const isRefreshError = !isApiFailure(error) || isTokenRefreshPath(error.config?.url);
  return isRefreshError && shouldResetSession(error);
}

/**
 * Loads the profile. Resolves to undefined after a temporary error. Rejects if the session has
 * ended.
 */
async function reloadProfile(): Promise<UserProfile | undefined> {
  try {
    return await queryClient.fetchQuery({
      queryKey: [queryKeys.profile],
      queryFn: () => getProfile(),
    });
  } catch (error) {
    if (isRefreshFailureHandled(error) || isSessionExpiredError(error)) throw error;
    return undefined;
  }
}

function startAnalytics(): void {
  // Ignore a failure, because the server needs this request only for statistics.
  sendOpenScreen().catch(() => undefined);
  initSdks();
  void updateAdjustInfo();
}

/**
 * Starts work that the user does not wait for: loads data for other screens, and installs an update
 * of the app.
 */
function startBackgroundTasks(isBetaUser: boolean | undefined): void {
  void prefetchCheckInCampaigns();
  void queryClient.prefetchQuery({
    queryKey: [queryKeys.creatorMe],
    queryFn: getCreatorMe,
    staleTime: Infinity,
  });
  void runSilentProductionHotUpdateOnce({ isBetaUser });
}

/**
 * If the account has no profile yet, uploads the profile that an early app version has stored on
 * this device.
 */
async function uploadLocalProfileIfMissing(profile: UserProfile): Promise<void> {
  if (!shouldMigrateData(profile)) return;
  await migrateLocalDataToServer(profile);
  await reloadProfile();
}

/**
 * Loads the account's profile and roles (AI characters), and starts background tasks. Stops if the
 * session ends, which aborts `signal`.
 */
async function loadAccount(
  {
    skipMigrate = false,
    skipInitContacts = false,
    discardOrphanLocalContacts = false,
  }: CheckAuthOptions,
  signal: AbortSignal,
): Promise<void> {
  startAnalytics();
  // If the profile cannot be loaded, continue without it, because screens fetch it again.
  const profile = await reloadProfile();
  if (signal.aborted) return;
  startBackgroundTasks(profile?.isBetaUser);
  if (profile && !skipMigrate) await uploadLocalProfileIfMissing(profile);
  if (skipInitContacts) return;
  const accountId = profile?.id ?? getUserId() ?? '';
  await updateContactsFromServer(accountId, discardOrphanLocalContacts, signal);
}

/**
 * Handles the error of a step of `checkAuth`. Signs the user out if the server no longer accepts the
 * session. After all other errors, lets the app continue with the data on the device.
 */
async function handleAuthCheckError(
  error: unknown,
  logLabel: string,
  signal: AbortSignal,
): Promise<void> {
  const isOnline = await isConnected();
  // Do nothing if the API client already signs the user out, or if the session has ended.
  if (isRefreshFailureHandled(error) || signal.aborted) return;
  if (isOnline && isSessionExpiredError(error)) {
    await clearSessionAndShowSignIn();
    return;
  }
  logger.error(logLabel, error);
  showErrorAndUseLocalData(error);
}

/**
 * Refreshes the tokens of the signed-in user, and then loads the account. Opens the sign-in screen
 * if no user is signed in.
 *
 * Resolves to true if the roles are up to date, and to false if they are not, for example because
 * the device is offline. Rejects only if the tokens of an expired session cannot be deleted.
 */
export async function checkAuth(options: CheckAuthOptions = {}): Promise<boolean> {
  if (!apiClient.getToken()) {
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

  /** Resolves to whether the step has succeeded. */
  const runStep = async (step: Promise<void>, logLabel: string): Promise<boolean> => {
    try {
      await step;
      return true;
    } catch (error) {
      await handleAuthCheckError(error, logLabel, signal);
      return false;
    }
  };
  const isRefreshed = await runStep(apiClient.refresh(), '刷新登录态失败:');
  if (!isRefreshed) return false;
  const isLoaded = await runStep(loadAccount(options, signal), '登录态初始化失败:');
  return isLoaded && !signal.aborted;
}
