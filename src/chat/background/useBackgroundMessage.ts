import { useEffect, useEffectEvent } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useCorvelConfig } from '@/core/remote-config';
import { activeChatContactIdAtom, configAtom, useAtomValue } from '@/core/state';
import { isDailyLimitReached, sendBackgroundMessage } from './sendBackgroundMessage';

/**
 * The timer of background messages. Stored in the module, so that a sign-out can stop the timer
 * before the component unmounts.
 */
let timer: ReturnType<typeof setInterval> | undefined;

/** Stops background messages until `useBackgroundMessage` starts the timer again. */
export function clearBackgroundMessageInterval(): void {
  clearInterval(timer);
  timer = undefined;
}

/** Lets a random role send the user a message at the interval that the user has set. */
export function useBackgroundMessage(): void {
  const config = useAtomValue(configAtom);
  const activeChatId = useAtomValue(activeChatContactIdAtom);
  const { profile } = useProfile();
  const { backgroundPromptExtra } = useCorvelConfig();
  const { balance, refetch: refetchAssets } = useAssets();

  const sendMessage = useEffectEvent(() => {
    void sendBackgroundMessage({ balance, profile, backgroundPromptExtra, refetchAssets });
  });

  // The interval starts again when the user opens a chat or changes the profile, since the user is
  // active then.
  useEffect(() => {
    clearBackgroundMessageInterval();
    const { backgroundMessage, backgroundInterval } = config;
    if (!checkIsLoggedIn() || !backgroundMessage || !backgroundInterval) return undefined;
    if (isDailyLimitReached()) return undefined;
    timer = setInterval(sendMessage, backgroundInterval * 1000);
    return clearBackgroundMessageInterval;
  }, [config, activeChatId, profile, backgroundPromptExtra]);
}
