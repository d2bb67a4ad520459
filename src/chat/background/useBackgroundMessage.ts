import { useEffect, useLayoutEffect, useRef } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useCorvelConfig } from '@/core/remote-config';
import { activeChatContactIdAtom, configAtom, useAtomValue } from '@/core/state';
import { isDailyLimitReached, writeFirst } from './writeFirst';

/** The one timer of the app. */
let timer: ReturnType<typeof setInterval> | undefined;

/** Stops the timer by which roles write first. */
export function clearBackgroundMessageInterval(): void {
  clearInterval(timer);
  timer = undefined;
}

/** Lets roles write first, as often as the user allows. */
export function useBackgroundMessage(): void {
  const config = useAtomValue(configAtom);
  const activeChatId = useAtomValue(activeChatContactIdAtom);
  const { profile } = useProfile();
  const { backgroundPromptExtra } = useCorvelConfig();
  const { balance, refetch: refetchAssets } = useAssets();

  const context = { balance, profile, backgroundPromptExtra, refetchAssets };
  const latest = useRef(context);
  useLayoutEffect(() => {
    latest.current = context;
  });

  useEffect(() => {
    clearBackgroundMessageInterval();
    const { backgroundMessage, backgroundInterval } = config;
    if (!checkIsLoggedIn() || !backgroundMessage || !backgroundInterval) return undefined;
    if (isDailyLimitReached()) return undefined;
    timer = setInterval(() => void writeFirst(latest.current), backgroundInterval * 1000);
    return clearBackgroundMessageInterval;
    // The wait begins anew when the user does something that changes what a role would say.
  }, [config, activeChatId, profile, backgroundPromptExtra]);
}
