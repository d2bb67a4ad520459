import { atom } from 'jotai';
import { sensorTrack } from '@/core/analytics';
import { apiClient } from '@/core/api';
import { getSignOutCause } from '@/core/api/sessionExpiry';
import { getSignInId } from '@/core/api/storedTokens';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { atomStore } from '@/core/state';
import type { LoginType } from '@/model';
import { toast } from '@/platform/toast';
import {
  hasAnyUnsentMemories,
  pauseAndDrainContactMemorySync,
  sendMemoriesBeforeSignOut,
} from '@/roles';
import { hasMomentChangesToUpload, uploadMoments } from '../backup/uploadMoments';
import { clearSessionAndShowSignIn, readLastLoginType } from './clearSessionAndShowSignIn';
import { runWithServerIdleTimeout } from './runWithServerIdleTimeout';

const BACKUP_TOAST = { id: 'backup' };

/**
 * The current step of a sign-out, or null if no sign-out is running. During a sign-out, the app
 * covers the screen, so that the user cannot change data that is about to be deleted.
 */
export const signOutStepAtom = atom<'leaving' | 'backingUp' | null>(null);

/**
 * The session that is being signed out. Check `isCurrent` after each `await`, because a new sign-in
 * may have replaced the session.
 */
class SessionBeingSignedOut {
  private readonly signal = getSessionSignal();
  private readonly signInId = getSignInId();
  readonly hasToken = !!apiClient.getToken();

  /** Whether this session is still the current session of the device. */
  readonly isCurrent = (): boolean => getSignInId() === this.signInId && !this.signal.aborted;
}

/**
 * Runs an upload, and resolves to true if it has succeeded. If the server does not respond,
 * resolves to false while `upload` is still running. So `upload` must check by itself whether the
 * session has ended.
 */
async function tryUpload(upload: () => Promise<unknown>): Promise<boolean> {
  try {
    await runWithServerIdleTimeout(upload);
    return true;
  } catch (error) {
    logger.error('退出登录前备份失败:', error);
    return false;
  }
}

/**
 * Uploads moments and memories that exist only on this device, and shows whether the moments were
 * uploaded. Stops at the first failure, so that the sign-out does not take too long. Everything
 * else stays on the device until the user signs in again.
 */
async function backUpUnsyncedData(session: SessionBeingSignedOut): Promise<void> {
  await pauseAndDrainContactMemorySync('session-ending');
  if (!session.hasToken || !session.isCurrent()) return;
  const hasNewMoments = hasMomentChangesToUpload();
  if (!hasNewMoments && !hasAnyUnsentMemories()) return;

  atomStore.set(signOutStepAtom, 'backingUp');
  const areMomentsInCloud = await tryUpload(async () => {
    // Refresh the tokens, so that they do not expire during the backup. If this fails, try the upload
    // anyway, because the old tokens may still be valid.
    await apiClient.updateToken();
    if (hasNewMoments && session.isCurrent()) await uploadMoments(session.isCurrent);
  });
  if (areMomentsInCloud && session.isCurrent()) {
    await tryUpload(() => sendMemoriesBeforeSignOut(session.isCurrent));
  }
  if (!hasNewMoments || !session.isCurrent()) return;
  if (areMomentsInCloud) toast.success(i18n.t('备份成功'), BACKUP_TOAST);
  else toast.error(i18n.t('备份失败'), BACKUP_TOAST);
}

function trackLogout(): void {
  try {
    sensorTrack.track('account_logout');
  } catch (error) {
    logger.error('退出登录埋点失败:', error);
  }
}

async function signOut(loginType = readLastLoginType()): Promise<void> {
  const session = new SessionBeingSignedOut();
  // Show progress from the start: each of the following steps may have to wait for the server.
  if (session.hasToken) atomStore.set(signOutStepAtom, 'leaving');
  // Close old toasts, such as "loading", which would otherwise stay on the sign-in page. Keep the
  // toast that explains an expired session.
  if (!getSignOutCause()) toast.dismiss();
  try {
    await backUpUnsyncedData(session).catch((error) => {
      // Sign out even if the backup could not begin. Otherwise, this error would keep the user
      // signed in.
      logger.error('退出登录前检查备份失败:', error);
    });
    // If a user has signed in again, the data on the device belongs to the new session, so keep it.
    if (!session.isCurrent()) return;
    trackLogout();
    await clearSessionAndShowSignIn(loginType);
  } finally {
    atomStore.set(signOutStepAtom, null);
  }
}

let runningSignOut: Promise<void> | undefined;

/**
 * Signs out: uploads what exists only on this device, deletes the account's data and shows the
 * sign-in screen. `loginType` is the sign-in method that this screen highlights.
 *
 * If a sign-out is already running, returns its promise. If the user signs in again before the data
 * is deleted, the data stays on the device.
 */
export function logoutSession({ loginType }: { loginType?: LoginType } = {}): Promise<void> {
  runningSignOut ??= signOut(loginType).finally(() => {
    runningSignOut = undefined;
  });
  return runningSignOut;
}
