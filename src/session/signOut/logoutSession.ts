import { atom } from 'jotai';
import { sensorTrack } from '@/core/analytics';
import { apiClient } from '@/core/api';
import { getSignOutCause } from '@/core/api/sessionExpiry';
import { getSignInId } from '@/core/api/storedTokens';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS, getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { atomStore } from '@/core/state';
import type { LoginType } from '@/model';
import { toast } from '@/platform/toast';
import {
  hasAnyUnsentMemories,
  pauseAndDrainContactMemorySync,
  resumeContactMemorySync,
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

type SignOutState =
  /** The session was neither renewed nor replaced, so the sign-out continues. */
  | 'ending'
  /**
   * The sign-out has begun because a token refresh had failed, but another tab has refreshed the
   * tokens since. So the user stays signed in.
   */
  | 'renewed'
  /** Another session has begun, or the session has already ended. */
  | 'replaced';

/** The session that is being signed out. Check `getState` or `mustEnd` after each `await`. */
class SessionBeingSignedOut {
  private readonly signal = getSessionSignal();
  private readonly signInId = getSignInId();
  private readonly token = apiClient.getToken();
  readonly hasToken = !!this.token;
  /** Whether the app signs the user out because the tokens could not be refreshed. */
  readonly hasExpired = getSignOutCause() !== undefined;

  getState(): SignOutState {
    if (this.signal.aborted || getSignInId() !== this.signInId) return 'replaced';
    const token = apiClient.getToken();
    const isRenewed = this.hasExpired && token !== null && token !== this.token;
    return isRenewed ? 'renewed' : 'ending';
  }

  readonly mustEnd = (): boolean => this.getState() === 'ending';
}

/**
 * Runs an upload, and resolves to true if it has succeeded. If the server does not respond,
 * resolves to false. `mayContinue` then returns false, so that `upload` stops.
 */
async function tryUploadBeforeSignOut(
  session: SessionBeingSignedOut,
  upload: (mayContinue: () => boolean) => Promise<unknown>,
): Promise<boolean> {
  try {
    await runWithServerIdleTimeout((signal) => upload(() => !signal.aborted && session.mustEnd()));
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
  if (!session.hasToken || !session.mustEnd()) return;
  const hasNewMoments = hasMomentChangesToUpload();
  if (!hasNewMoments && !hasAnyUnsentMemories()) return;

  atomStore.set(signOutStepAtom, 'backingUp');
  const areMomentsInCloud = await tryUploadBeforeSignOut(session, async (mayContinue) => {
    // Refresh the tokens, so that they do not expire during the backup. `updateToken` never rejects:
    // if the refresh fails, try the upload with the old tokens, which may still be valid.
    await apiClient.updateToken();
    if (hasNewMoments && mayContinue()) await uploadMoments(mayContinue);
  });
  if (areMomentsInCloud && session.mustEnd())
    await tryUploadBeforeSignOut(session, sendMemoriesBeforeSignOut);
  if (!hasNewMoments || !session.mustEnd()) return;
  if (areMomentsInCloud) toast.success(i18n.t('备份成功'), BACKUP_TOAST);
  else toast.error(i18n.t('备份失败'), BACKUP_TOAST);
}

function reportSignOutToAnalytics(): void {
  try {
    sensorTrack.track('account_logout');
  } catch (error) {
    logger.error('退出登录埋点失败:', error);
  }
}

/** Lets the app continue in the same session after a sign-out that was cancelled. */
function resumeAfterCancelledSignOut(): void {
  resumeContactMemorySync('session-ending');
  // If the token refresh has failed during the start of the app, screens and uploads still wait for
  // this event. Otherwise, emitting the event again does no harm.
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
}

async function signOut(loginType = readLastLoginType()): Promise<void> {
  const session = new SessionBeingSignedOut();
  // Show progress from the start: each of the following steps may have to wait for the server.
  if (session.hasToken) atomStore.set(signOutStepAtom, 'leaving');
  // Close old toasts, such as "loading", which would otherwise stay on the sign-in page. Keep the
  // toast that explains an expired session.
  if (!session.hasExpired) toast.dismiss();
  try {
    await pauseAndDrainContactMemorySync('session-ending');
    await backUpUnsyncedData(session).catch((error) => {
      // Sign out even if the backup could not begin. Otherwise, this error would keep the user
      // signed in.
      logger.error('退出登录前检查备份失败:', error);
    });
    switch (session.getState()) {
      case 'renewed':
        resumeAfterCancelledSignOut();
        return;
      case 'replaced':
        // The data on the device belongs to the new session, so keep it. The new sign-in also
        // resumes the sync of the memories.
        return;
      case 'ending':
        reportSignOutToAnalytics();
        await clearSessionAndShowSignIn(loginType);
    }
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
 * is deleted, the data stays on the device. If the session has expired, but another tab refreshes
 * its tokens in the meantime, the user stays signed in.
 */
export function logoutSession({ loginType }: { loginType?: LoginType } = {}): Promise<void> {
  runningSignOut ??= signOut(loginType).finally(() => {
    runningSignOut = undefined;
  });
  return runningSignOut;
}
