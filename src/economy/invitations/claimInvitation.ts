import { getFailureWords } from '@/ai/jobs/getFailureWords';
import { sensorTrack } from '@/core/analytics';
import { mayHaveHappened, SERVER_TROUBLE, tellOnce } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { noteStorageFull, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { toast } from '@/platform/toast';
import { reloadAssets } from '../wallet/reloadAssets';
import { bindInvitation } from './invitationApi';

const KEY = STORAGE_KEYS.USER_INVITED_CODE_CLAIMED;

/** Whether a friend's code was entered on this device. The server knows of other devices. */
export const isInvitationClaimed = (): boolean => SyncStorage.getItem(KEY) === 'true';

/**
 * Answers how much a code has paid. One whose answer was lost is sent again, and if the server says
 * then that the user has had a code before, the balance tells whether it was this one.
 */
async function pay(inviteCode: string, signal: AbortSignal): Promise<number> {
  const before = await rejectIfAborted(signal, reloadAssets());
  const send = async () => (await bindInvitation({ inviteCode })).inviteeRewardPoints;
  try {
    return await send();
  } catch (error) {
    if (!mayHaveHappened(error) || signal.aborted) throw error;
  }
  try {
    return await send();
  } catch (error) {
    const after = await reloadAssets();
    const gain = before && after ? (after.balance ?? 0) - (before.balance ?? 0) : 0;
    if (gain > 0) return gain;
    throw error;
  }
}

/** Enters a friend's code. Answers whether it has paid. */
export async function claimInvitation(typedCode: string): Promise<boolean> {
  const inviteCode = typedCode.trim();
  if (!inviteCode) {
    toast.error(i18n.t('请输入邀请码'));
    return false;
  }
  const signal = getSessionSignal();
  let count: number;
  try {
    count = await pay(inviteCode, signal);
  } catch (error) {
    logger.error('领取奖励失败:', error);
    if (!signal.aborted) tellOnce(error, getFailureWords(error, SERVER_TROUBLE));
    return false;
  }
  if (signal.aborted) return false;

  // Both friends are paid. Whatever fails from here on must not look as if they were not.
  void reloadAssets();
  sensorTrack.track('invite_code_success', { content_info: { id: inviteCode, type: 'USER' } });
  try {
    SyncStorage.setItem(KEY, 'true');
  } catch {
    noteStorageFull();
  }
  toast.success(i18n.t('成功领取 {{count}} Pirra！', { count }), { id: 'claim-reward-toast' });
  return true;
}
