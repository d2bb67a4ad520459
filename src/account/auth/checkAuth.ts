import {
  apiClient,
  isApiFailure,
  isRefreshFailureHandled,
  isRefused,
  readFailure,
  SERVER_TROUBLE,
  shouldResetSession,
  tellOnce,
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
import { showSignIn } from '../sign-in/wayIn';
import { mergeSessionContacts } from './sessionContacts';

export interface CheckAuthOptions {
  skipMigrate?: boolean;
  skipInitContacts?: boolean;
  /** Drops the roles that only the device has. */
  discardOrphanLocalContacts?: boolean;
}

/** Screens that wait for the contacts go on with what the device has. */
function goOnWithLocalState(error?: unknown): false {
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  // A server that answers is no matter of the network settings.
  const isAnswered = readFailure(error).status > 0;
  tellOnce(error, i18n.t(isAnswered ? SERVER_TROUBLE : '网络连接失败，请检查网络设置'));
  return false;
}

async function answerFailure(error: unknown, label: string, isOver: boolean): Promise<false> {
  if (isOver) {
    await resetSession();
    return false;
  }
  logger.error(label, error);
  return goOnWithLocalState(error);
}

/** Whether a failure after the refresh says that the session is over. */
const isSessionOver = (error: unknown): boolean => {
  const isOfRefresh = !isApiFailure(error) || error.config?.url?.includes('app_auth_tokens');
  return isRefused(error, [401]) || (!!isOfRefresh && shouldResetSession(error));
};

/** The account goes on without its profile, unless the session has ended over it. */
async function reloadProfile(): Promise<UserProfile | undefined> {
  try {
    return await queryClient.fetchQuery({
      queryKey: [queryKeys.profile],
      queryFn: () => getProfile(),
    });
  } catch (error) {
    if (isRefreshFailureHandled(error) || isSessionOver(error)) throw error;
    return undefined;
  }
}

async function initContacts(signal: AbortSignal, accountId: string, discardOrphans = false) {
  const known = new Set(getContacts().map(({ id }) => id));
  const remote = await getAllRemoteContacts();
  if (signal.aborted) return;
  const contacts = mergeSessionContacts(accountId, remote, { discardOrphans, known });
  cacheContactsAvatars(contacts);
  store.set(contactsAtom, batchFixContactsIds(contacts, accountId));
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
}

async function initialise(options: CheckAuthOptions, signal: AbortSignal): Promise<void> {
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
  await initContacts(signal, accountId, options.discardOrphanLocalContacts);
}

/**
 * Checks the stored session and brings the account's roles up to date. It never rejects; the
 * answer says whether everything went well.
 */
export async function checkAuth(options: CheckAuthOptions = {}): Promise<boolean> {
  if (!apiClient.getToken()) {
    showSignIn();
    return false;
  }
  // What a former session still had on its way must not end the one that came after it.
  const signal = getSessionSignal();
  if (!(await isConnected())) return goOnWithLocalState();

  let label = '刷新登录态失败:';
  let endsSession = shouldResetSession;
  try {
    await apiClient.refresh();
    label = '登录态初始化失败:';
    endsSession = isSessionOver;
    await initialise(options, signal);
    return !signal.aborted;
  } catch (error) {
    const connected = await isConnected();
    if (isRefreshFailureHandled(error) || signal.aborted) return false;
    return answerFailure(error, label, connected && endsSession(error));
  }
}
