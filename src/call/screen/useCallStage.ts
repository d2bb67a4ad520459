import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { requestMicrophone } from '@/chat';
import { API_TOAST, waitBriefly } from '@/core/api';
import { getAvailableCallMinutes, useAssets } from '@/core/balance';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';

export type CallStage =
  /** A press begins the call: nobody has touched the page yet, or the server did not answer. */
  | 'untouched'
  /** The user keeps the microphone from the app, and may try again. */
  | 'refused'
  /** Is there a microphone, and are there minutes to talk? */
  | 'checking'
  | 'calling'
  /** The call is over; whether the user has minutes left is not known yet. */
  | 'pausing'
  /** There were no minutes to begin with. */
  | 'buying'
  /** They ran out during a call. */
  | 'usedUp';

export const MICROPHONE_REASON = 'ombrin 需要访问你的麦克风，以便正常使用语音通话功能';

/** Browsers may hold back sound until the page was touched, which after a reload it was not. */
const mayMakeSound = () => !isWeb || navigator.userActivation?.hasBeenActive !== false;

export type CallProgress = ReturnType<typeof useCallStage>;

/** How far the call has come, and the minutes that it may last. */
export function useCallStage() {
  const navigation = useNavigation();
  const { assets, refetch } = useAssets({ disableFetch: true });
  const [stage, setStage] = useState<CallStage>(mayMakeSound() ? 'checking' : 'untouched');
  const [minutes, setMinutes] = useState(0);

  /** What the server says now or, when that takes too long, what was known last, if anything. */
  async function countMinutes(): Promise<number | undefined> {
    const answer = await (assets ? waitBriefly(refetch()) : refetch());
    const known = answer?.data ?? assets;
    return known && getAvailableCallMinutes(known.asset);
  }

  function begin(available: number): void {
    setMinutes(available);
    setStage('calling');
  }

  const goOn = useEffectEvent(async (isAllowed: boolean): Promise<void> => {
    if (!isAllowed) return setStage('refused');
    const available = await countMinutes();
    if (available) return begin(available);
    if (available === 0) return setStage('buying');
    setStage('untouched');
    toast.error(i18n.t('加载失败，请稍后重试'), API_TOAST);
  });
  useEffect(() => {
    if (stage !== 'checking') return;
    void requestMicrophone(MICROPHONE_REASON).then((isAllowed) => goOn(isAllowed));
  }, [stage]);

  const isShort = stage === 'buying' || stage === 'usedUp';
  /** Minutes may have come from elsewhere. */
  async function checkAgain(): Promise<void> {
    const available = isShort && (await countMinutes());
    if (available) begin(available);
  }
  const checkOnReturn = useEffectEvent(checkAgain);
  useEffect(() => navigation.addListener('focus', () => void checkOnReturn()), [navigation]);

  return {
    stage,
    setStage,
    isShort,
    minutes,
    countMinutes,
    checkAgain,
    start: () => setStage('checking'),
    /** The call begins with what was bought; there may be more than that. */
    beginWith(bought: number): void {
      begin(bought);
      void countMinutes().then((all = 0) => setMinutes((known) => Math.max(known, all)));
    },
  };
}
