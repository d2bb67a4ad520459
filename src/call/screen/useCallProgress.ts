import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useReducer } from 'react';
import { requestMicrophonePermission } from '@/chat';
import { API_ERROR_TOAST, waitWithTimeout } from '@/core/api';
import { getAvailableCallMinutes, useAssets } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import type { CallEndResult } from '../run';
import { callProgressReducer, type CallProgressState } from './callProgress';

/** Explains to the user why the app needs the microphone. A translation key. */
export const MICROPHONE_PERMISSION_REASON = 'ombrin 需要访问你的麦克风，以便正常使用语音通话功能';

/** Browsers may block sound until the user has touched the page, for example after a reload. */
const canPlaySound = () => !isWeb || navigator.userActivation?.hasBeenActive !== false;

/**
 * The current stage of a call, and functions that change the stage. Their promises never reject.
 */
export interface CallProgressWithActions extends CallProgressState {
  /** Whether the user needs more call minutes to start or continue the call. */
  needsMinutes: boolean;
  /** Asks for access to the microphone, fetches the call minutes, and then begins the call. */
  start: () => void;
  /**
   * Begins the call if it was waiting for call minutes and the user now has some, for example after
   * a purchase on another device.
   */
  beginIfMinutesArrived: () => Promise<void>;
  /** Begins the call with the number of minutes that the user has just bought. */
  beginWithPurchase: (purchased: number) => Promise<void>;
  /**
   * Sets the stage to "pausing", because the call has reached its time limit. Waits for `ending`,
   * and then fetches the remaining call minutes, which determine the next stage.
   */
  pauseAtTimeLimit: (
    ending: Promise<CallEndResult>,
    options: { wasDisconnected: boolean },
  ) => Promise<void>;
}

/**
 * Manages the stages of a call. `callProgressReducer` decides which stage follows. In the stage
 * "checking", this hook asks for access to the microphone and then fetches the call minutes.
 */
export function useCallProgress(): CallProgressWithActions {
  const navigation = useNavigation();
  const { assets, refetch } = useAssets({ disableFetch: true });
  const [state, dispatch] = useReducer(callProgressReducer, {
    stage: canPlaySound() ? 'checking' : 'waitingForPress',
    minutes: 0,
    wasDisconnected: false,
  });
  const { stage } = state;
  const needsMinutes = stage === 'noMinutes' || stage === 'minutesUsedUp';

  /**
   * Fetches the available call minutes. If the server is slow or fails, resolves to `fallback`.
   * Without a fallback, waits even for a slow server.
   */
  async function fetchMinutes(fallback?: number): Promise<number | undefined> {
    const response = await (fallback === undefined ? refetch() : waitWithTimeout(refetch()));
    // After a failed request, `response.data` still contains the previous balance.
    return response?.isSuccess ? getAvailableCallMinutes(response.data.asset) : fallback;
  }

  useMicrophoneRequest(stage === 'checking', async (isAllowed) => {
    if (!isAllowed) {
      dispatch({ type: 'microphoneRefused' });
      return;
    }
    const lastKnownMinutes = assets && getAvailableCallMinutes(assets.asset);
    const minutes = await fetchMinutes(lastKnownMinutes);
    dispatch({ type: 'minutesFetched', minutes });
    if (minutes === undefined) toast.error(i18n.t('加载失败，请稍后重试'), API_ERROR_TOAST);
  });

  async function beginIfMinutesArrived(): Promise<void> {
    if (needsMinutes) dispatch({ type: 'minutesFetched', minutes: await fetchMinutes() });
  }
  const onFocus = useEffectEvent(beginIfMinutesArrived);
  useEffect(() => {
    return navigation.addListener('focus', () => void onFocus());
  }, [navigation]);

  return {
    ...state,
    needsMinutes,
    start: () => dispatch({ type: 'callPressed' }),
    beginIfMinutesArrived,
    async beginWithPurchase(purchased) {
      // Begin the call immediately with the purchased minutes. Then fetch the total, because the
      // user may have had other minutes before.
      dispatch({ type: 'minutesPurchased', minutes: purchased });
      dispatch({ type: 'minutesFetched', minutes: await fetchMinutes(purchased) });
    },
    async pauseAtTimeLimit(ending, { wasDisconnected }) {
      dispatch({ type: 'timeLimitReached', wasDisconnected });
      const { duration, whenStopped } = await ending;
      // The server subtracts the minutes of this call when it stops the session.
      if (whenStopped) await waitWithTimeout(whenStopped);
      const estimatedMinutesLeft = Math.max(0, state.minutes - Math.ceil(duration / 60));
      dispatch({ type: 'minutesFetched', minutes: await fetchMinutes(estimatedMinutesLeft) });
    },
  };
}

/**
 * Asks for access to the microphone when `isNeeded` becomes true. Ignores the answer if `isNeeded`
 * is false by then.
 */
function useMicrophoneRequest(
  isNeeded: boolean,
  onAnswer: (isAllowed: boolean) => Promise<void>,
): void {
  const handleAnswer = useEffectEvent(onAnswer);
  useEffect(() => {
    if (!isNeeded) return undefined;
    let isCurrent = true;
    const askForMicrophone = async () => {
      const isAllowed = await requestMicrophonePermission(MICROPHONE_PERMISSION_REASON);
      if (isCurrent) await handleAnswer(isAllowed);
    };
    void askForMicrophone();
    return () => {
      isCurrent = false;
    };
  }, [isNeeded]);
}
