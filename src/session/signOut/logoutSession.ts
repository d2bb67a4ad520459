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
  // If the token refresh failed when the app started, screens and uploads are still waiting for
  // this event. Emitting the event a second time does no harm.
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
 * Uploads what only this device has, deletes the account's data and shows the sign-in screen, which
 * highlights `loginType` (by default, the last sign-in method). Data that could not be uploaded
 * stays on the device until the user signs in again.
 *
 * If the user signs in again before the deletion, or another tab refreshes the expired tokens
 * during the upload, deletes nothing, and the user stays signed in.
 */
export function logoutSession({ loginType }: { loginType?: LoginType } = {}): Promise<void> {
  runningSignOut ??= signOut(loginType).finally(() => {
    runningSignOut = undefined;
  });
  return runningSignOut;
}
