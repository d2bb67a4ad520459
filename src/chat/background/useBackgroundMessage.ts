import { useEffect, useEffectEvent } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useCorvelConfig } from '@/core/remote-config';
import { activeChatContactIdAtom, configAtom, useAtomValue } from '@/core/state';
import { sendProactiveMessage } from './sendProactiveMessage';

/**
 * The timer that makes random roles write to the user. Stored outside the component, so that
 * signing out stops the timer before the component unmounts. Do not mount `useBackgroundMessage`
 * twice, because the second component would stop the timer of the first.
 */
let timer: ReturnType<typeof setInterval> | undefined;

/**
 * Stops the timer that makes random roles write to the user. `useBackgroundMessage` starts the
 * timer again after the next sign-in.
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
  const { backgroundMessage: isEnabled, backgroundInterval } = useAtomValue(configAtom);
  const activeChatId = useAtomValue(activeChatContactIdAtom);
  const { profile } = useProfile();
  const { backgroundPromptExtra } = useCorvelConfig();
  const { balance, refetch: refetchAssets } = useAssets();

  const sendMessage = useEffectEvent(() => {
    void sendProactiveMessage({ balance, profile, backgroundPromptExtra, refetchAssets });
  });

  const userId = profile.id;
  // `activeChatId` restarts the timer when the user opens or closes a chat, so that no message
  // arrives at that moment.
  useEffect(() => {
    // Make sure that there is never more than one timer.
    clearBackgroundMessageInterval();
    // During a sign-out, this effect may run once more before the component unmounts.
    if (!checkIsLoggedIn() || !isEnabled || !backgroundInterval) return undefined;
    timer = setInterval(sendMessage, backgroundInterval * 1000);
    return clearBackgroundMessageInterval;
  }, [userId, isEnabled, backgroundInterval, activeChatId]);
}
