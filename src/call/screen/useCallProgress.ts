import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { requestMicrophonePermission } from '@/chat';
import { API_ERROR_TOAST } from '@/core/api';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import type { CallEndResult } from '../run';
import type { CallProgress } from './callProgress';
import { useCallMinutes } from './useCallMinutes';

/** Browsers may block sound until the user has touched the page, for example after a reload. */
const canPlaySound = () => !isWeb || navigator.userActivation?.hasBeenActive !== false;

/**
 * Checks the microphone and the call minutes when the screen opens. If the browser blocks sound,
 * the check waits until the user presses the call button.
 */
export function useCallProgress() {
  const navigation = useNavigation();
  const callMinutes = useCallMinutes();
  const [progress, setProgress] = useState<CallProgress>({
    stage: canPlaySound() ? 'checking' : 'waitingForPress',
  });

  const isChecking = progress.stage === 'checking';
  const check = useEffectEvent(() => checkMicrophoneAndMinutes(callMinutes.fetchMinutesBeforeCall));
  useEffect(() => {
    if (isChecking) void check().then(setProgress);
  }, [isChecking]);

  /**
   * Begins the call if the user had no call minutes and now has some, for example after a purchase
   * on another device.
   */
  async function beginIfMinutesArrived(): Promise<void> {
    if (progress.stage !== 'noMinutes') return;
    const minutes = await callMinutes.fetchMinutes();
    if (!minutes) return;
    // Change nothing if a purchase on this screen has already begun the call.
    setProgress((current) =>
      current.stage === 'noMinutes' ? { stage: 'calling', minutes } : current,
    );
  }
  const onFocus = useEffectEvent(beginIfMinutesArrived);
  useEffect(() => {
    return navigation.addListener('focus', () => void onFocus());
  }, [navigation]);

  return {
    progress,
    beginIfMinutesArrived,

    /** Begins the call, if the microphone is allowed and the user has call minutes. */
    checkAndBegin: () => setProgress({ stage: 'checking' }),

    /** Begins the call immediately with the minutes that the user has just bought. */
    async beginWithPurchase(purchased: number): Promise<void> {
      setProgress({ stage: 'calling', minutes: purchased });
      // The user may already have had some minutes, so fetch the total.
      const total = await callMinutes.fetchMinutesOrUseEstimate(purchased);
      const minutes = Math.max(purchased, total);
      setProgress((current) => (current.stage === 'calling' ? { ...current, minutes } : current));
    },

    /**
     * Call this when the call pauses at its time limit. Resolves to the remaining call minutes. If
     * there are none, the stage is then "noMinutes".
     */
    async checkMinutesAfterPause(pausing: Promise<CallEndResult>): Promise<number> {
      const minutesBefore = progress.stage === 'calling' ? progress.minutes : 0;
      setProgress({ stage: 'pausing' });
      const result = await pausing;
      const minutes = await callMinutes.fetchMinutesAfterCall(result, minutesBefore);
      if (minutes <= 0) setProgress({ stage: 'noMinutes', callId: result.sessionId });
      return minutes;
    },
  };
}

/**
 * Resolves to the next stage, which is "calling" if the call can start. Shows a toast if the call
 * minutes cannot be fetched.
 */
async function checkMicrophoneAndMinutes(
  fetchMinutes: () => Promise<number | undefined>,
): Promise<CallProgress> {
  const isAllowed = await requestMicrophonePermission('call');
  if (!isAllowed) return { stage: 'microphoneRefused' };
  const minutes = await fetchMinutes();
  if (minutes === undefined) {
    toast.error(i18n.t('加载失败，请稍后重试'), API_ERROR_TOAST);
    return { stage: 'waitingForPress' };
  }
  return minutes > 0 ? { stage: 'calling', minutes } : { stage: 'noMinutes' };
}
