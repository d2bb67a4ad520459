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
import { mergeSessionContacts } from './sessionContacts';

export interface CheckAuthOptions {
  /** Skips the upload of the profile that early app versions stored on the device. */
  skipMigrate?: boolean;
  skipInitContacts?: boolean;
  /** Deletes the roles that exist only on this device. */
  discardOrphanLocalContacts?: boolean;
}

/** Shows the user what has failed, and lets the app continue with the data on the device. */
function continueWithLocalData(error?: unknown): false {
  // Screens wait for this event. After it, they show the contacts on the device.
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  const hasResponse = getServerError(error).status > 0;
  showErrorToast(error, i18n.t(hasResponse ? SERVER_ERROR_TEXT : '网络连接失败，请检查网络设置'));
  return false;
}

/**
 * Whether the error of a request means that the session has ended. Only valid for requests that
 * were sent after a token refresh: before that, the status 401 may only mean that the access token
 * has expired.
 */
function isSessionExpiredError(error: unknown): boolean {
  if (isRejectedByServer(error, [401])) return true;
  // Apart from the status 401, only an error of a token refresh shows that the session has ended.
  // Such an error can arrive here, because any request may start another refresh.
  const isFromRefresh = !isApiFailure(error) || error.config?.url?.includes('app_auth_tokens');
  return !!isFromRefresh && shouldResetSession(error);
}

/**
 * Loads the profile. Resolves to undefined if that fails, but may succeed later. Rejects if the
 * session has ended.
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
  const contacts = mergeSessionContacts(accountId, remote, { discardOrphans, knownIds });
  cacheContactsAvatars(contacts);
  store.set(contactsAtom, batchFixContactsIds(contacts, accountId));
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
}

/** Loads the account's data. Rejects if the roles cannot be loaded or the session has ended. */
async function loadAccountData(options: CheckAuthOptions, signal: AbortSignal): Promise<void> {
  // Ignore a failure, because the server needs this request only for statistics.
  sendOpenScreen().catch(() => undefined);
  initSdks();
  void updateAdjustInfo();

  const profile = await reloadProfile();
  if (signal.aborted) return;
  void prefetchLimitedCheckin();
  void queryClient.prefetchQuery({
    queryKey: [queryKeys.creatorMe],
    queryFn: getCreatorMe,
    staleTime: Infinity,
  });
  void runSilentProductionHotUpdateOnce({ isBetaUser: profile?.isBetaUser });

  if (!options.skipMigrate && profile && shouldMigrateData(profile)) {
    await migrateLocalDataToServer(profile);
    await reloadProfile();
  }
  if (options.skipInitContacts) return;
  const accountId = profile?.id ?? getUserId() ?? '';
  await updateContactsFromServer(signal, accountId, options.discardOrphanLocalContacts ?? false);
}

/**
 * Signs the user out if the session has ended. Otherwise, lets the app continue with the data on
 * the device. Always resolves to false, the result of `checkAuth`.
 */
async function handleSessionFailure(
  error: unknown,
  signal: AbortSignal,
  endsSession: (error: unknown) => boolean,
  logLabel: string,
): Promise<false> {
  const isOnline = await isConnected();
  // Do nothing: the API client already signs the user out, or another session has begun.
  if (isRefreshFailureHandled(error) || signal.aborted) return false;
  if (isOnline && endsSession(error)) {
    await resetSession();
    return false;
  }
  logger.error(logLabel, error);
  return continueWithLocalData(error);
}

/**
 * Refreshes the session, and loads the account's profile and roles. Never rejects. Resolves to true
 * if the data is up to date. Otherwise, the user was signed out, or the app continues with the data
 * on the device and shows the error.
 */
export async function checkAuth(options: CheckAuthOptions = {}): Promise<boolean> {
  if (!apiClient.getToken()) {
    openSignInScreen();
    return false;
  }
  const signal = getSessionSignal();
  const isOnline = await isConnected();
  if (signal.aborted) return false;
  if (!isOnline) return continueWithLocalData();

  try {
    await apiClient.refresh();
  } catch (error) {
    return handleSessionFailure(error, signal, shouldResetSession, '刷新登录态失败:');
  }
  try {
    await loadAccountData(options, signal);
    return !signal.aborted;
  } catch (error) {
    return handleSessionFailure(error, signal, isSessionExpiredError, '登录态初始化失败:');
  }
}
