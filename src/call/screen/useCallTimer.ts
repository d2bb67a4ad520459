import { useEffect, useState } from 'react';
import { formatCallDuration, getElapsedCallDurationSeconds } from '../session';

/**
 * How long a call has lasted, second by second; 0 before its connection. It rests while the line is
 * broken.
 */
export function useCallTimer(connectedAt: number, brokenSince: number) {
  const [now, setNow] = useState(0);
  useEffect(() => {
    if (!connectedAt) return undefined;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [connectedAt]);
  const seconds = getElapsedCallDurationSeconds(connectedAt, brokenSince || now);
  return { seconds, timerText: formatCallDuration(seconds) };
}
