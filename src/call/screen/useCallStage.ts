import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { requestMicrophone } from '@/chat';
import { API_ERROR_TOAST, waitWithTimeout } from '@/core/api';
import { getAvailableCallMinutes, useAssets } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';

export type CallStage =
  /**
   * The user has to press the call button: the browser blocks sound until then, or the server did
   * not return the call minutes.
   */
  | 'waitingForPress'
  /** The user has not allowed the microphone, and can try again. */
  | 'microphoneRefused'
  /** The app requests the microphone and the call minutes. */
  | 'checking'
  | 'calling'
  /** The time is up. The app finds out whether the user has any minutes left. */
  | 'pausing'
  /** The user had no minutes to begin with. */
  | 'noMinutes'
  /** The minutes ran out during the call. */
  | 'minutesUsedUp';

/** The reason that the user sees when the app needs the microphone. A translation key. */
export const MICROPHONE_REASON = 'ombrin 需要访问你的麦克风，以便正常使用语音通话功能';

/** Browsers may block sound until the user has touched the page, for example after a reload. */
const canPlaySound = () => !isWeb || navigator.userActivation?.hasBeenActive !== false;

export type CallProgress = ReturnType<typeof useCallStage>;

/** Manages the stages of a call, and how many minutes the user can talk. */
export function useCallStage() {
  const navigation = useNavigation();
  const { assets, refetch } = useAssets({ disableFetch: true });
  const [stage, setStage] = useState<CallStage>(canPlaySound() ? 'checking' : 'waitingForPress');
  const [minutes, setMinutes] = useState(0);

  /**
   * Fetches the available call minutes. If the server is slow, resolves to the last known value.
   * Resolves to undefined if there is none.
   */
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
    const check = async () => {
      const isAllowed = await requestMicrophone(MICROPHONE_REASON);
      if (isAllowed) await beginWithAvailableMinutes();
      else setStage('microphoneRefused');
    };
    void check();
  }, [stage]);

  const needsMinutes = stage === 'noMinutes' || stage === 'minutesUsedUp';

  /** Begins the call if the user has got minutes in another way, such as on another device. */
  async function checkAgain(): Promise<void> {
    if (!needsMinutes) return;
    const available = await fetchMinutes();
    if (available) begin(available);
  }
  const checkOnFocus = useEffectEvent(checkAgain);
  useEffect(() => {
    return navigation.addListener('focus', () => void checkOnFocus());
  }, [navigation]);

  /** Begins the call with the purchased minutes, and then adds minutes that the user has besides. */
  async function beginWithPurchase(purchased: number): Promise<void> {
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
