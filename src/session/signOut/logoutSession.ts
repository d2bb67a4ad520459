import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import { atomStore } from '@/core/state';
import type { LoginType } from '@/model';
import { toast } from '@/platform/toast';
import { pauseAndDrainContactMemorySync, resumeContactMemorySync } from '@/roles';
import { backUpBeforeSignOut } from './backUpBeforeSignOut';
import { clearSessionAndShowSignIn } from './clearSessionAndShowSignIn';
import { SessionBeingSignedOut } from './SessionBeingSignedOut';
import { signOutStepAtom } from './signOutStepAtom';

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

async function signOut(loginType: LoginType | undefined): Promise<void> {
  const session = new SessionBeingSignedOut();
  // Show progress from the start: each of the following steps may have to wait for the server.
  if (session.hasToken) atomStore.set(signOutStepAtom, 'leaving');
  // Close old toasts, such as "loading", which would otherwise stay on the sign-in page. Keep the
  // toast that explains an expired session.
  if (!session.hasExpired) toast.dismiss();
  try {
    // The next sign-in resumes the sync of the memories.
    await pauseAndDrainContactMemorySync('session-ending');
    if (session.hasToken) await backUpBeforeSignOut(() => session.getState() === 'ending');
    switch (session.getState()) {
      case 'renewed':
        resumeAfterCancelledSignOut();
        return;
      case 'replaced':
        // The data on the device belongs to the new session, so keep it.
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
 * Signs out: uploads what only this device has, deletes the account's data and shows the sign-in
 * screen. What could not be uploaded stays on the device until the user signs in again. `loginType`
 * is the sign-in method that the sign-in screen highlights. By default, it is the last one.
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
