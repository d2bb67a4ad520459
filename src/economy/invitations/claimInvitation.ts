import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { noteStorageFull, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { toast } from '@/platform/toast';
import { tellSilentFailure } from '../tellSilentFailure';
import { bindInvitation } from './invitationApi';

const KEY = STORAGE_KEYS.USER_INVITED_CODE_CLAIMED;

const reloadBalance = () => void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });

/** Whether a friend's code was entered on this device. The server knows of other devices. */
export const isInvitationClaimed = (): boolean => SyncStorage.getItem(KEY) === 'true';

/** Enters a friend's code. Answers whether it has paid. */
export async function claimInvitation(typedCode: string): Promise<boolean> {
  const inviteCode = typedCode.trim();
  if (!inviteCode) {
    toast.error(i18n.t('请输入邀请码'));
    return false;
  }
  const { isOutlived } = startSessionWork();
  let count: number;
  try {
    count = (await bindInvitation({ inviteCode })).inviteeRewardPoints;
  } catch (error) {
    logger.error('领取奖励失败:', error);
    if (!isOutlived()) {
      tellSilentFailure(error);
      // It may have been paid all the same.
      reloadBalance();
    }
    return false;
  }
  if (isOutlived()) return false;

  // Both friends are paid. Whatever fails from here on must not look as if they were not.
  reloadBalance();
  sensorTrack.track('invite_code_success', { content_info: { id: inviteCode, type: 'USER' } });
  try {
    SyncStorage.setItem(KEY, 'true');
  } catch {
    noteStorageFull();
  }
  toast.success(i18n.t('成功领取 {{count}} Pirra！', { count }), { id: 'claim-reward-toast' });
  return true;
}
