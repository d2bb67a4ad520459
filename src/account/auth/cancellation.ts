import { apiClient, readFailure, tellOnce } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { pauseAndDrainContactMemorySync, resumeContactMemorySync } from '@/roles';
import { clearAllStorage, hasMomentsToUpload, startOver, uploadMoments } from '@/session';
import { abortCancelAccount, cancelAccount, type SignInReply } from './authApi';
import { API_TOAST, ReadableError } from './failures';

const ACCOUNT_IS_ENDING = 1004;
const SECONDS_PER_DAY = 24 * 60 * 60;

function readAbortToken(error: unknown): string | undefined {
  const { code, extra } = readFailure(error);
  const token = code === ACCOUNT_IS_ENDING && extra?.abortCancellationToken;
  return typeof token === 'string' && token ? token : undefined;
}

/** Whether this refusal of a sign-in is about an account that its owner can still keep. */
export const isAboutToEnd = (error: unknown): boolean => !!readAbortToken(error);

/** Whoever signs in to an account that is about to end keeps it. Other failures go on. */
export async function abortCancellation(error: unknown): Promise<SignInReply> {
  const token = readAbortToken(error);
  if (!token) throw error;
  // The refusal has no meaning for the user.
  toast.dismiss(API_TOAST.id);
  const reply = await abortCancelAccount(token).catch((failure: unknown) => {
    logger.error('取消账号注销失败:', failure);
    throw new ReadableError('取消账号注销失败，请重试', { cause: failure });
  });
  toast.success(i18n.t('已取消账号注销'));
  return reply;
}

async function backUp(): Promise<void> {
  if (apiClient.getToken() && hasMomentsToUpload()) await uploadMoments();
}

/** Ends the account after some days, and clears it from the device at once. */
export async function deactivateAccount(days = 7): Promise<void> {
  try {
    await pauseAndDrainContactMemorySync('session-ending');
    await backUp().catch(() => undefined);
    await cancelAccount(days * SECONDS_PER_DAY);
    await clearAllStorage({ force: true, preserveMoments: false });
  } catch (error) {
    resumeContactMemorySync('session-ending');
    logger.error('注销账号失败:', error);
    tellOnce(error, i18n.t('注销失败，请稍后重试'));
    throw error;
  }
  queryClient.clear();
  // Nobody is left who waits for what says "loading".
  toast.dismiss();
  // eslint-disable-next-line house/no-late-steps -- The account is gone from every screen.
  startOver('/setting/sign-in');
}
