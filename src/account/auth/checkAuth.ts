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
import { initSdks, updateAdjustInfo } from '@/core/attribution';
import { prefetchLimitedCheckin } from '@/core/campaigns';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getProfile, getUserId, sendOpenScreen } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { contactsAtom, getContacts, store } from '@/core/state';
import { runSilentProductionHotUpdateOnce } from '@/core/updates';
import { cacheContactsAvatars } from '@/core/widget';
import type { UserProfile } from '@/model';
import { isConnected } from '@/platform/network';
import { getAllRemoteContacts, getCreatorMe } from '@/roles';
import { resetSession } from '@/session';
import { batchFixContactsIds } from '../afterSignIn/contactIds';
import { migrateLocalDataToServer, shouldMigrateData } from '../afterSignIn/localProfile';
import { openSignInScreen } from '../sign-in/openSignInScreen';
import { mergeAccountContacts } from './sessionContacts';

export interface CheckAuthOptions {
  /** Skips the upload of the profile that early app versions stored on the device. */
  skipMigrate?: boolean;
  skipInitContacts?: boolean;
  /** Deletes the roles (AI characters) that exist only on this device. */
  discardOrphanLocalContacts?: boolean;
}

/** Shows the user what has failed, and lets the app continue with the data on the device. */
function continueWithLocalData(error?: unknown): void {
  // Screens wait for this event before they show the contacts on the device.
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  const hasResponse = getServerError(error).status > 0;
  showErrorToast(error, i18n.t(hasResponse ? SERVER_ERROR_TEXT : '网络连接失败，请检查网络设置'));
}

/**
 * Whether the error of a request means that the session has ended. Call this only for requests that
 * were sent after a token refresh. Before a refresh, the status 401 may only mean that the access
 * token has expired.
 */
function isSessionExpiredError(error: unknown): boolean {
  if (isRejectedByServer(error, [401])) return true;
  // The error may come from a token refresh, which the API client sends before the request if
  // necessary. Such an error contains the URL of the refresh. If there was no refresh token, the
  // error is not an API failure.
  const isRefreshError = !isApiFailure(error) || !!error.config?.url?.includes('app_auth_tokens');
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

/** Updates the roles on the device from the server. */
async function updateContactsFromServer(
  signal: AbortSignal,
  accountId: string,
  discardOrphans: boolean,
): Promise<void> {
  const knownIds = new Set(getContacts().map(({ id }) => id));
  const remote = await getAllRemoteContacts();
  if (signal.aborted) return;
  const contacts = mergeAccountContacts(accountId, remote, { discardOrphans, knownIds });
  cacheContactsAvatars(contacts);
  store.set(contactsAtom, batchFixContactsIds(contacts, accountId));
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
}

function startAnalytics(): void {
  // Ignore a failure, because the server needs this request only for statistics.
  sendOpenScreen().catch(() => undefined);
  initSdks();
  void updateAdjustInfo();
}

/** Loads data that other screens will need soon, and installs an update of the app. */
function startBackgroundTasks(isBetaUser: boolean | undefined): void {
  void prefetchLimitedCheckin();
  void queryClient.prefetchQuery({
    queryKey: [queryKeys.creatorMe],
    queryFn: getCreatorMe,
    staleTime: Infinity,
  });
  void runSilentProductionHotUpdateOnce({ isBetaUser });
}

/**
 * Loads the account's data. Rejects if the roles cannot be loaded or the session has ended. If the
 * profile cannot be loaded, continues without it, because screens fetch it again.
 */
async function loadAccountData(options: CheckAuthOptions, signal: AbortSignal): Promise<void> {
  startAnalytics();
  const profile = await reloadProfile();
  if (signal.aborted) return;
  startBackgroundTasks(profile?.isBetaUser);

  if (!options.skipMigrate && profile && shouldMigrateData(profile)) {
    await migrateLocalDataToServer(profile);
    await reloadProfile();
  }
  if (options.skipInitContacts) return;
  const accountId = profile?.id ?? getUserId() ?? '';
  await updateContactsFromServer(signal, accountId, options.discardOrphanLocalContacts ?? false);
}

/**
 * Signs the user out if `isExpired` is true, which means that the server no longer accepts the
 * session. Otherwise, lets the app continue with the data on the device.
 */
async function signOutOrUseLocalData(
  error: unknown,
  isExpired: boolean,
  signal: AbortSignal,
  logLabel: string,
): Promise<void> {
  const isOnline = await isConnected();
  // Do nothing: the API client already signs the user out, or another session has begun.
  if (isRefreshFailureHandled(error) || signal.aborted) return;
  if (isOnline && isExpired) {
    await resetSession();
    return;
  }
  logger.error(logLabel, error);
  continueWithLocalData(error);
}

/**
 * Sets up the app for the signed-in user: refreshes the tokens, loads the profile and the roles,
 * and starts background tasks. Opens the sign-in screen if no user is signed in.
 *
 * Resolves to true if the roles are up to date. Resolves to false if the user was signed out, or if
 * the app has shown an error and continues with the data on the device. Rejects only if the tokens
 * of an expired session cannot be deleted.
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
    continueWithLocalData();
    return false;
  }

  try {
    await apiClient.refresh();
  } catch (error) {
    await signOutOrUseLocalData(error, shouldResetSession(error), signal, '刷新登录态失败:');
    return false;
  }
  try {
    await loadAccountData(options, signal);
    return !signal.aborted;
  } catch (error) {
    await signOutOrUseLocalData(error, isSessionExpiredError(error), signal, '登录态初始化失败:');
    return false;
  }
}
