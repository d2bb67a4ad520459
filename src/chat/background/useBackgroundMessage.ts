import { useEffect, useEffectEvent } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useCorvelConfig } from '@/core/remote-config';
import { activeChatContactIdAtom, configAtom, useAtomValue } from '@/core/state';
import { sendProactiveMessage } from './sendProactiveMessage';

/**
 * The only timer that makes random roles write to the user, so do not mount `useBackgroundMessage`
 * twice. Stored outside the component, so that signing out stops the timer before the component
 * unmounts.
 */
let timer: ReturnType<typeof setInterval> | undefined;

/**
 * Stops the timer that makes random roles write to the user. `useBackgroundMessage` starts the
 * timer again after the next sign-in, or when the user opens a chat or changes a setting.
 */
export function clearBackgroundMessageInterval(): void {
  clearInterval(timer);
  timer = undefined;
}

/**
 * Makes a random role send the user a message at regular intervals. The timer continues after the
 * daily limit is reached, so that the messages return on the next day.
 */
export function useBackgroundMessage(): void {
  const config = useAtomValue(configAtom);
  const activeChatId = useAtomValue(activeChatContactIdAtom);
  const { profile } = useProfile();
  const { backgroundPromptExtra } = useCorvelConfig();
  const { balance, refetch: refetchAssets } = useAssets();

  const sendMessage = useEffectEvent(() => {
    void sendProactiveMessage({ balance, profile, backgroundPromptExtra, refetchAssets });
  });

  // Restart the timer when the user opens a chat or changes a setting, so that no message arrives
  // at that moment. Each restart delays the next message, so every dependency must stay the same
  // object until its content changes.
  useEffect(() => {
    // Stop the previous timer first, so that there is never more than one timer.
    clearBackgroundMessageInterval();
    const { backgroundMessage, backgroundInterval } = config;
    if (!checkIsLoggedIn() || !backgroundMessage || !backgroundInterval) return undefined;
    timer = setInterval(sendMessage, backgroundInterval * 1000);
    return clearBackgroundMessageInterval;
  }, [config, activeChatId, profile, backgroundPromptExtra]);
}
