import { useEffect, useState } from 'react';
import { formatCallDuration, getElapsedCallDurationSeconds } from '../session';

/**
 * Returns the duration of a call, updated every second. The duration is 0 before the AI agent has
 * entered the room, and does not increase while the connection is lost.
 */
export function useCallTimer(connectedAt?: number, connectionLostAt?: number) {
  const [now, setNow] = useState(0);
  useEffect(() => {
    if (!connectedAt) return undefined;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [connectedAt]);
  const seconds = getElapsedCallDurationSeconds(connectedAt, connectionLostAt ?? now);
  return { seconds, timerText: formatCallDuration(seconds) };
}
