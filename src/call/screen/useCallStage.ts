import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { requestMicrophonePermission } from '@/chat';
import { API_ERROR_TOAST, waitWithTimeout } from '@/core/api';
import { getAvailableCallMinutes, useAssets } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';

/** The steps from opening the call screen to the end of the call. */
export type CallStage =
  /**
   * The user has to press the call button, because the browser blocks sound until then, or because
   * the call minutes could not be fetched.
   */
  | 'waitingForPress'
  /** The user has not allowed the microphone. Pressing the call button asks again. */
  | 'microphoneRefused'
  /** The app requests the microphone and fetches the call minutes. */
  | 'checking'
  /** The call is being set up or running. */
  | 'calling'
  /** The call has reached its time limit. The app fetches the remaining call minutes. */
  | 'pausing'
  /** The user had no call minutes before the call. */
  | 'noMinutes'
  /** The call has used up the last call minutes. */
  | 'minutesUsedUp';

/** Explains to the user why the app needs the microphone. A translation key. */
export const MICROPHONE_PERMISSION_REASON = 'ombrin 需要访问你的麦克风，以便正常使用语音通话功能';

/** Browsers may block sound until the user has touched the page, for example after a reload. */
const canPlaySound = () => !isWeb || navigator.userActivation?.hasBeenActive !== false;

/** The current stage of a call, and functions that change it. */
export interface CallProgress {
  stage: CallStage;
  /** Whether the call can start or continue only after the user has got more call minutes. */
  needsMinutes: boolean;
  /** How many minutes the user can talk in this call. */
  minutes: number;
  /**
   * Fetches the available call minutes. If the server is slow or fails, resolves to the last known
   * value, or to undefined if there is none. Never rejects.
   */
  fetchMinutes: () => Promise<number | undefined>;
  /**
   * Begins the call if it was waiting for call minutes and the user now has some, for example after
   * a purchase on another device.
   */
  checkAgain: () => Promise<void>;
  /** Requests the microphone and the call minutes, and then begins the call. */
  start: () => void;
  pause: () => void;
  stopWithoutMinutes: () => void;
  /** Begins the call with the number of minutes that the user has just bought. */
  beginWithPurchase: (purchased: number) => Promise<void>;
}

/** Decides when a call can begin, and how long it can last. */
export function useCallStage(): CallProgress {
  const navigation = useNavigation();
  const { assets, refetch } = useAssets({ disableFetch: true });
  const [stage, setStage] = useState<CallStage>(canPlaySound() ? 'checking' : 'waitingForPress');
  const [minutes, setMinutes] = useState(0);

  async function fetchMinutes(): Promise<number | undefined> {
    const response = await (assets ? waitWithTimeout(refetch()) : refetch());
    const latest = response?.data ?? assets;
    return latest && getAvailableCallMinutes(latest.asset);
  }

  function begin(available: number): void {
    setMinutes(available);
    setStage('calling');
  }

  const beginWithAvailableMinutes = useEffectEvent(async (): Promise<void> => {
    const available = await fetchMinutes();
    if (available === undefined) {
      setStage('waitingForPress');
      toast.error(i18n.t('加载失败，请稍后重试'), API_ERROR_TOAST);
    } else if (available === 0) {
      setStage('noMinutes');
    } else {
      begin(available);
    }
  });
  useEffect(() => {
    if (stage !== 'checking') return;
    // Never rejects. If the user refuses access to the microphone or the request for the minutes
    // fails, the stage changes accordingly.
    const check = async () => {
      const isAllowed = await requestMicrophonePermission(MICROPHONE_PERMISSION_REASON);
      if (isAllowed) await beginWithAvailableMinutes();
      else setStage('microphoneRefused');
    };
    void check();
  }, [stage]);

  const needsMinutes = stage === 'noMinutes' || stage === 'minutesUsedUp';

  async function checkAgain(): Promise<void> {
    if (!needsMinutes) return;
    const available = await fetchMinutes();
    if (available) begin(available);
  }
  const checkOnFocus = useEffectEvent(checkAgain);
  useEffect(() => {
    return navigation.addListener('focus', () => void checkOnFocus());
  }, [navigation]);

  async function beginWithPurchase(purchased: number): Promise<void> {
    // Begin the call immediately with the purchased minutes. Then fetch the total, which includes
    // the minutes that the user already had.
    begin(purchased);
    const available = await fetchMinutes();
    if (available) setMinutes((current) => Math.max(current, available));
  }

  return {
    stage,
    needsMinutes,
    minutes,
    fetchMinutes,
    checkAgain,
    start: () => setStage('checking'),
    pause: () => setStage('pausing'),
    stopWithoutMinutes: () => setStage('minutesUsedUp'),
    beginWithPurchase,
  };
}
