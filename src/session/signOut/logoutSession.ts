import { atom } from 'jotai';
import { sensorTrack } from '@/core/analytics';
import { apiClient } from '@/core/api';
import { getPendingRefreshFailure } from '@/core/api/sessionExpiry';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { store } from '@/core/state';
import type { LoginType } from '@/model';
import { toast } from '@/platform/toast';
import { hasWaitingMemories, pauseAndDrainContactMemorySync, sendWaitingMemories } from '@/roles';
import { hasMomentsToUpload, uploadMoments } from '../backup/uploadMoments';
import { readLoginType, resetSession } from './resetSession';
import { withIdleTimeout } from './withIdleTimeout';

const TOAST = { id: 'backup' };

/** What a sign-out is busy with. Nobody writes meanwhile what it would take away. */
export const signOutStepAtom = atom<'leaving' | 'backingUp' | null>(null);

/**
 * What the user has on this device only goes to the server. Answers whether the moments did; memories
 * that the server has not taken wait here for their user.
 */
async function backUp(session: Session): Promise<boolean> {
  let isBackedUp = !hasMomentsToUpload();
  try {
    await withIdleTimeout(async () => {
      // Renewed now, the tokens last for the backup. A change during it means another sign-in.
      const { token } = await apiClient.updateToken();
      if (token) session.token = token;
      if (session.isSameAccount() && !isBackedUp) await uploadMoments(session.isSameAccount);
      isBackedUp = true;
      if (session.isSameAccount()) await sendWaitingMemories(session.isSameAccount);
    });
  } catch (error) {
    logger.error('退出登录前备份失败:', error);
  }
  return isBackedUp;
}

function trackLogout(): void {
  try {
    sensorTrack.track('account_logout');
  } catch (error) {
    logger.error('退出登录埋点失败:', error);
  }
}

interface Session {
  token: string | null;
  isSameAccount: () => boolean;
}

function noteSession(): Session {
  const signal = getSessionSignal();
  const session: Session = {
    token: apiClient.getToken(),
    isSameAccount: () => apiClient.getToken() === session.token && !signal.aborted,
  };
  return session;
}

/** What only this device has goes to the server, and the user reads how that went. */
async function saveWhatWaits(session: Session): Promise<void> {
  await pauseAndDrainContactMemorySync('session-ending');
  if (!session.token || !session.isSameAccount()) return;
  const hasMoments = hasMomentsToUpload();
  if (!hasMoments && !hasWaitingMemories()) return;
  store.set(signOutStepAtom, 'backingUp');
  const isBackedUp = await backUp(session);
  if (!session.isSameAccount()) return;
  if (!isBackedUp) toast.error(i18n.t('备份失败'), TOAST);
  else if (hasMoments) toast.success(i18n.t('备份成功'), TOAST);
}

async function signOut(loginType = readLoginType()): Promise<void> {
  const session = noteSession();
  // Whatever it waits for from here on, the user sees that something happens.
  if (session.token) store.set(signOutStepAtom, 'leaving');
  // What is under way would say "loading" on the sign-in page, and to the next user, until the server
  // answers. Only why a session has expired stays to be read.
  if (!getPendingRefreshFailure()) toast.dismiss();
  // No failure keeps anybody signed in.
  await saveWhatWaits(session).catch((error) => logger.error('退出登录前备份失败:', error));
  if (session.isSameAccount()) {
    trackLogout();
    await resetSession(loginType);
  }
  store.set(signOutStepAtom, null);
}

let running: Promise<void> | undefined;

/**
 * Signs out: backs up what is on this device only, clears the account's data and shows the
 * sign-in screen. All who ask meanwhile share one sign-out. It stops without a word when
 * somebody else signs in before the clean-up.
 */
export function logoutSession({ loginType }: { loginType?: LoginType } = {}): Promise<void> {
  running ??= signOut(loginType).finally(() => {
    running = undefined;
  });
  return running;
}
