import { useEffect, useState } from 'react';
import { getServerTime } from '../api/serverTime';

/** A time of the present day, which changes at midnight. */
export function useToday(): number {
  const [today, setToday] = useState(getServerTime);

  useEffect(() => {
    const midnight = new Date(today).setHours(24, 0, 0, 0);
    const timer = setTimeout(() => setToday(getServerTime()), midnight - getServerTime());
    return () => clearTimeout(timer);
  }, [today]);

  return today;
}
