import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useReducer } from 'react';
import { requestMicrophonePermission } from '@/chat';
import { API_ERROR_TOAST } from '@/core/api';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import type { CallEndResult } from '../run';
import { needsCallMinutes, type CallProgress, type CallStage } from './callProgress';
import { useCallMinutes } from './useCallMinutes';

/** Explains to the user why the app needs the microphone. A translation key. */
export const MICROPHONE_PERMISSION_REASON = 'ombrin 需要访问你的麦克风，以便正常使用语音通话功能';

/** Browsers may block sound until the user has touched the page, for example after a reload. */
const canPlaySound = () => !isWeb || navigator.userActivation?.hasBeenActive !== false;

interface CallProgressChange {
  /** The progress on which the change is based. */
  from: CallProgress;
  to: CallProgress;
}

/**
 * Ignores a stale change, for example if the user has bought call minutes during a request.
 * Compares the objects, not the stages, because the same stage can occur again.
 */
const applyProgressChange = (current: CallProgress, { from, to }: CallProgressChange) =>
  current === from ? to : current;

function getStageAfterTimeLimit(
  minutesLeft: number,
  wasDisconnected: boolean,
): Exclude<CallStage, 'calling'> {
  if (minutesLeft <= 0) return 'minutesUsedUp';
  return wasDisconnected ? 'disconnectedWithMinutesLeft' : 'endedWithMinutesLeft';
}

/**
 * Checks the microphone and the call minutes when the screen opens. If the browser blocks sound,
 * the check waits until the user presses the call button.
 */
export function useCallProgress() {
  const navigation = useNavigation();
  const callMinutes = useCallMinutes();
  const [progress, changeProgress] = useReducer(applyProgressChange, {
    stage: canPlaySound() ? 'checking' : 'waitingForPress',
  });

  const check = useEffectEvent(() => checkMicrophoneAndMinutes(callMinutes.fetchMinutesBeforeCall));
  useEffect(() => {
    if (progress.stage !== 'checking') return;
    void check().then((to) => changeProgress({ from: progress, to }));
  }, [progress]);

  async function beginIfMinutesArrived(): Promise<void> {
    if (!needsCallMinutes(progress)) return;
    const minutes = await callMinutes.fetchMinutes();
    if (minutes) changeProgress({ from: progress, to: { stage: 'calling', minutes } });
  }
  const onFocus = useEffectEvent(beginIfMinutesArrived);
  useEffect(() => {
    return navigation.addListener('focus', () => void onFocus());
  }, [navigation]);

  const actions = {
    /** Begins the call, if the microphone is allowed and the user has call minutes. */
    start: () => changeProgress({ from: progress, to: { stage: 'checking' } }),

    /**
     * Begins the call if it was waiting for call minutes and the user now has some, for example
     * after a purchase on another device.
     */
    beginIfMinutesArrived,

    /** Begins the call immediately with the minutes that the user has just bought. */
    async beginWithPurchase(purchased: number): Promise<void> {
      const calling: CallProgress = { stage: 'calling', minutes: purchased };
      changeProgress({ from: progress, to: calling });
      // The user may already have had some minutes, so fetch the total.
      const total = await callMinutes.fetchMinutesOrUseEstimate(purchased);
      const minutes = Math.max(purchased, total);
      changeProgress({ from: calling, to: { stage: 'calling', minutes } });
    },

    /**
     * The caller must pause the call, and pass the promise of `pauseSession` as `ending`. The stage
     * is "pausing" until the app knows how many call minutes are left.
     */
    async pauseAtTimeLimit(
      ending: Promise<CallEndResult>,
      { wasDisconnected }: { wasDisconnected: boolean },
    ): Promise<void> {
      const pausing: CallProgress = { stage: 'pausing' };
      changeProgress({ from: progress, to: pausing });
      const minutesBefore = progress.stage === 'calling' ? progress.minutes : 0;
      const minutesLeft = await callMinutes.fetchMinutesAfterCall(ending, minutesBefore);
      const stage = getStageAfterTimeLimit(minutesLeft, wasDisconnected);
      changeProgress({ from: pausing, to: { stage } });
    },
  };
  return { progress, actions };
}

export type CallProgressActions = ReturnType<typeof useCallProgress>['actions'];

/**
 * Resolves to the next stage, which is "calling" if the call can start. Shows a toast if the call
 * minutes cannot be fetched.
 */
async function checkMicrophoneAndMinutes(
  fetchMinutes: () => Promise<number | undefined>,
): Promise<CallProgress> {
  const isAllowed = await requestMicrophonePermission(MICROPHONE_PERMISSION_REASON);
  if (!isAllowed) return { stage: 'microphoneRefused' };
  const minutes = await fetchMinutes();
  if (minutes === undefined) {
    toast.error(i18n.t('加载失败，请稍后重试'), API_ERROR_TOAST);
    return { stage: 'waitingForPress' };
  }
  return minutes > 0 ? { stage: 'calling', minutes } : { stage: 'noMinutes' };
}
