import {
  apiClient,
  getServerError,
  isRefreshFailureHandled,
  isRejectedByServer,
  SERVER_ERROR_TEXT,
  showErrorToast,
} from '@/core/api';
import { initSdks, updateAdjustInfo } from '@/core/attribution';
import { prefetchLimitedCheckinCampaigns } from '@/core/campaigns';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getUserId, profileQuery, sendOpenScreen } from '@/core/profile';
import { queryClient } from '@/core/query';
import { runSilentProductionHotUpdateOnce } from '@/core/updates';
import type { UserProfile } from '@/model';
import { isConnected } from '@/platform/network';
import { creatorAccountQuery } from '@/roles';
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
  /** Whether to leave the roles (AI characters) on this device as they are. */
  skipInitContacts?: boolean;
  /** Whether to delete the roles that exist only on this device. */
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
 * Whether the server no longer accepts the session. If only the access token has expired, the API
 * client refreshes the tokens and repeats the request, so the caller gets no error.
 */
const isSessionExpiredError = (error: unknown): boolean =>
  isRefreshFailureHandled(error) || isRejectedByServer(error, [401]);

/**
 * Loads the profile. Resolves to undefined after a temporary error. Rejects if the session has
 * ended.
 */
async function reloadProfile(): Promise<UserProfile | undefined> {
  try {
    return await queryClient.fetchQuery(profileQuery);
  } catch (error) {
    if (isSessionExpiredError(error)) throw error;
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
  void prefetchLimitedCheckinCampaigns();
  void queryClient.prefetchQuery(creatorAccountQuery);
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
  const accountId = profile?.id || getUserId();
  if (!accountId) throw new Error('The id of the account is unknown');
  await updateContactsFromServer(accountId, {
    discardOrphans: discardOrphanLocalContacts,
    signal,
  });
}

/**
 * Handles an error of `checkAuth`. Signs the user out if the server no longer accepts the session.
 * After all other errors, lets the app continue with the data on the device.
 */
async function handleAuthCheckError(
  error: unknown,
  logLabel: string,
  signal: AbortSignal,
): Promise<void> {
  const isOnline = await isConnected();
  // Do nothing if the API client is already signing the user out, or if the session has ended.
  if (isRefreshFailureHandled(error) || signal.aborted) return;
  if (isOnline && isSessionExpiredError(error)) {
    await clearSessionAndShowSignIn();
    return;
  }
  logger.error(logLabel, error);
  showErrorAndUseLocalData(error);
}

/**
 * Brings the signed-in account up to date, after a sign-in and at each start of the app. Does more
 * than its name says:
 * - refreshes the tokens, and signs the user out if the server no longer accepts them
 * - loads the profile and the roles, and shows an error if that fails
 * - starts analytics, and installs an update of the app
 *
 * Opens the sign-in screen if no user is signed in.
 *
 * Resolves to whether all steps have succeeded. If not, for example because the device is offline,
 * the roles on this device may be outdated. Rejects only if the tokens of an expired session cannot
 * be deleted.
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

  let logLabel = '刷新登录态失败:';
  try {
    await apiClient.refresh();
    logLabel = '登录态初始化失败:';
    await loadAccount(options, signal);
    return !signal.aborted;
  } catch (error) {
    await handleAuthCheckError(error, logLabel, signal);
    return false;
  }
}
