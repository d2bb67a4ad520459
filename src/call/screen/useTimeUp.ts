import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { waitBriefly } from '@/core/api';
import { toast } from '@/platform/toast';
import type { TrtcCall } from '../run';
import { playEndSound } from './playEndSound';
import type { CallProgress } from './useCallStage';
import type { HandBack } from './useHandBack';
import type { Leave } from './useLeaveCall';
import { CALL_TOAST } from './useNetworkWarning';

/** New minutes are told in the place of the used ones. */
export const CALL_MINUTES_TOAST = 'call-minutes';

interface TimeUp {
  call: TrtcCall;
  /** Since the role came. */
  seconds: number;
  progress: CallProgress;
  handBack: HandBack;
  leave: Leave;
}

/** Pauses the call when its time is up, and leaves it unless that was the user's last minute. */
export function useTimeUp({ call, seconds, progress, handBack, leave }: TimeUp): void {
  const { t } = useTranslation();
  const { stage, minutes } = progress;
  const limit = Math.min(minutes * 60, call.session?.maxDurationSeconds ?? Infinity);
  const isOver = call.quotaExhausted || (call.connectedAt > 0 && seconds >= limit);

  const pause = useEffectEvent(async () => {
    progress.setStage('pausing');
    const words = call.brokenSince ? '连接已断开，通话已结束' : '通话已结束';
    const ending = call.pauseSession();
    if (call.connectedAt) void handBack(ending);
    const { whenStopped } = await ending;
    // Only then does the server count what was used.
    if (whenStopped) await waitBriefly(whenStopped);
    if (!(await progress.countMinutes())) return progress.setStage('usedUp');
    // eslint-disable-next-line house/no-late-steps -- It leaves this screen only, and only once.
    if (leave(false)) toast(t(words), CALL_TOAST);
  });
  const isTimeUp = stage === 'calling' && isOver;
  useEffect(() => {
    if (isTimeUp) void pause();
  }, [isTimeUp]);

  const tell = useEffectEvent(() => toast(t('语音通话额度已用尽'), { id: CALL_MINUTES_TOAST }));
  useEffect(() => {
    if (stage !== 'usedUp') return;
    tell();
    void playEndSound();
  }, [stage]);
}
