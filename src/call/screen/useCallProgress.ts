import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useReducer } from 'react';
import { requestMicrophonePermission } from '@/chat';
import { API_ERROR_TOAST, waitWithTimeout } from '@/core/api';
import { getAvailableCallMinutes, useAssets } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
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
   * Pauses the call at its time limit, and then fetches the remaining call minutes. `whenCharged`
   * resolves when the server has subtracted the minutes of this call.
   */
  pauseAtTimeLimit: (options: {
    whenCharged: Promise<void>;
    wasDisconnected: boolean;
  }) => Promise<void>;
}

/**
 * Manages the stages of a call, and fetches the call minutes when a stage needs them.
 * `callProgressReducer` decides which stage follows.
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
   * Fetches the available call minutes. If the server is slow or fails, resolves to the last known
   * number. Resolves to undefined if no number is known.
   */
  async function fetchMinutes(): Promise<number | undefined> {
    const response = await (assets ? waitWithTimeout(refetch()) : refetch());
    const latest = response?.data ?? assets;
    return latest && getAvailableCallMinutes(latest.asset);
  }

  useMicrophoneRequest(stage === 'checking', async (isAllowed) => {
    if (!isAllowed) {
      dispatch({ type: 'microphoneRefused' });
      return;
    }
    const minutes = await fetchMinutes();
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
      dispatch({ type: 'minutesFetched', minutes: await fetchMinutes() });
    },
    async pauseAtTimeLimit({ whenCharged, wasDisconnected }) {
      dispatch({ type: 'timeLimitReached', wasDisconnected });
      await whenCharged;
      dispatch({ type: 'minutesFetched', minutes: await fetchMinutes() });
    },
  };
}

/**
 * Asks for access to the microphone when `isNeeded` becomes true. Ignores the answer if it is no
 * longer needed.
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
