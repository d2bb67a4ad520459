import { useEffect, useEffectEvent } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useCorvelConfig } from '@/core/remote-config';
import { activeChatContactIdAtom, configAtom, useAtomValue } from '@/core/state';
import { sendProactiveMessage } from './sendProactiveMessage';

/**
 * The timer that makes random roles write to the user. Stored outside the component, so that a
 * sign-out can stop the timer before the component unmounts.
 */
let timer: ReturnType<typeof setInterval> | undefined;

/**
 * Stops the timer that makes random roles write to the user. `useBackgroundMessage` starts the
 * timer again after the next sign-in.
 */
export function clearBackgroundMessageInterval(): void {
  clearInterval(timer);
}

/**
 * Makes a random role send the user a message at regular intervals. The timer continues after the
 * daily limit is reached, so that the messages return on the next day.
 */
export function useBackgroundMessage(): void {
  const { backgroundMessage: isEnabled, backgroundInterval: intervalSeconds } =
    useAtomValue(configAtom);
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
    // During a sign-out, this effect may run once more before the component unmounts.
    if (!checkIsLoggedIn() || !isEnabled || !intervalSeconds) return undefined;
    // The app needs only one timer, even if this hook is used twice.
    clearBackgroundMessageInterval();
    timer = setInterval(sendMessage, intervalSeconds * 1000);
    return clearBackgroundMessageInterval;
  }, [userId, isEnabled, intervalSeconds, activeChatId]);
}
