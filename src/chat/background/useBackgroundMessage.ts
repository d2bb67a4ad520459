import { useEffect, useEffectEvent } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useCorvelConfig } from '@/core/remote-config';
import { activeChatContactIdAtom, configAtom, useAtomValue } from '@/core/state';
import { isDailyLimitReached, sendBackgroundMessage } from './sendBackgroundMessage';

/** At module level, so that a sign-out can stop the timer before the component unmounts. */
let timer: ReturnType<typeof setInterval> | undefined;

/** Stops background messages until `useBackgroundMessage` starts the timer again. */
export function clearBackgroundMessageInterval(): void {
  clearInterval(timer);
  timer = undefined;
}

/**
 * The interval starts again when the user opens a chat or changes the profile, since the user is
 * active then.
 */
export function useBackgroundMessage(): void {
  const config = useAtomValue(configAtom);
  const activeChatId = useAtomValue(activeChatContactIdAtom);
  const { profile } = useProfile();
  const { backgroundPromptExtra } = useCorvelConfig();
  const { balance, refetch: refetchAssets } = useAssets();

  const sendMessage = useEffectEvent(() => {
    void sendBackgroundMessage({ balance, profile, backgroundPromptExtra, refetchAssets });
  });

  // Opening a chat or changing the profile restarts the interval: the user is active.
  useEffect(() => {
    clearBackgroundMessageInterval();
    const { backgroundMessage, backgroundInterval } = config;
    if (!checkIsLoggedIn() || !backgroundMessage || !backgroundInterval) return undefined;
    if (isDailyLimitReached()) return undefined;
    timer = setInterval(sendMessage, backgroundInterval * 1000);
    return clearBackgroundMessageInterval;
  }, [config, activeChatId, profile, backgroundPromptExtra]);
}
