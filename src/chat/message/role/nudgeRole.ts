import { TAP_THROTTLE_TIME } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { atomStore, lastTapTimestampAtom } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type NudgeMessageContent } from '@/model';
import { toast } from '@/platform/toast';

const showNudgeErrorToast = (reason: string): void =>
  void toast.error(i18n.t(reason), { id: 'tap-toast' });

/**
 * Nudges a role, at most once every ten seconds. Shows a toast instead if the user has blocked the
 * role, or the role has blocked the user.
 */
export function nudgeRole(
  { id, blocked, blockedByUser, tapSuffix = '' }: Contact,
  sendTap: (tap: NudgeMessageContent) => void,
): void {
  if (id === OFFICIAL_ASSISTANT_ID) return;
  if (blocked) return showNudgeErrorToast('被拉黑状态下无法拍一拍');
  if (blockedByUser) return showNudgeErrorToast('拉黑状态下无法拍一拍');
  if (!id) return;

  const now = Date.now();
  // Use the absolute value, because the age is negative if the device's clock was set back.
  const isRecent = (time?: number) =>
    time !== undefined && Math.abs(now - time) < TAP_THROTTLE_TIME;
  const lastNudgeTimes = atomStore.get(lastTapTimestampAtom);
  if (isRecent(lastNudgeTimes[id])) return showNudgeErrorToast('当前操作频繁，休息几秒再试试吧~');
  const recentNudges = Object.entries(lastNudgeTimes).filter(([, time]) => isRecent(time));
  atomStore.set(lastTapTimestampAtom, { ...Object.fromEntries(recentNudges), [id]: now });

  sendTap({ type: 'tap', suffix: tapSuffix });
  sensorTrack.click('tickle_click');
}
