import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useCodeSentAt } from '../auth/sentCode';

const RESEND_DELAY_MS = 60_000;

function getSecondsUntilResend(sentAt: number | null): number {
  const age = sentAt === null ? RESEND_DELAY_MS : Date.now() - sentAt;
  // If the user has set the clock back, the stored time is in the future. In that case, allow
  // another code immediately.
  return age >= 0 && age < RESEND_DELAY_MS ? Math.trunc((RESEND_DELAY_MS - age) / 1000) : 0;
}

/**
 * Returns the number of seconds until another code can be sent, or 0. Uses the stored time of the
 * last code, so the countdown continues after the user has left the screen or the app.
 */
export function useSecondsUntilResend(): number {
  const sentAt = useCodeSentAt();
  const [secondsLeft, setSecondsLeft] = useState(() => getSecondsUntilResend(sentAt));

  useFocusEffect(
    useCallback(() => {
      const update = () => {
        const left = getSecondsUntilResend(sentAt);
        setSecondsLeft(left);
        if (left === 0) clearInterval(timer);
      };
      const timer = setInterval(update, 1000);
      update();
      return () => clearInterval(timer);
    }, [sentAt]),
  );
  return secondsLeft;
}
