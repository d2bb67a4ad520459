import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { smsSentTimestampAtom, useAtomValue } from '@/core/state';

const WINDOW_MS = 60_000;

function getSecondsLeft(sentAt: number | null): number {
  const age = sentAt === null ? WINDOW_MS : Date.now() - sentAt;
  // A time in the future comes from a clock that was put back.
  return age >= 0 && age < WINDOW_MS ? Math.trunc((WINDOW_MS - age) / 1000) : 0;
}

/**
 * How many seconds must pass until another code can be sent; 0 when it can. It follows the stored
 * time of the last one, so that it is right too after leaving the screen or the app.
 */
export function useResendCountdown(): number {
  const sentAt = useAtomValue(smsSentTimestampAtom);
  const [secondsLeft, setSecondsLeft] = useState(() => getSecondsLeft(sentAt));

  useFocusEffect(
    useCallback(() => {
      const update = () => {
        const left = getSecondsLeft(sentAt);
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
