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
    // Read the device's clock only once. If the user changed it during the call, the duration would
    // jump, and the call could end because its time seems to be up.
    const clockOffset = Date.now() - performance.now();
    const timer = setInterval(() => setNow(performance.now() + clockOffset), 1000);
    return () => clearInterval(timer);
  }, [connectedAt]);
  const seconds = getElapsedCallDurationSeconds(connectedAt, connectionLostAt ?? now);
  return { seconds, timerText: formatCallDuration(seconds) };
}
