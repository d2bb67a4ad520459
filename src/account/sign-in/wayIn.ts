import { useEffect } from 'react';
import { startOver } from '@/session';

let openScreens = 0;

/** Marks the calling screen as one on the way in. */
export function useWayIn(): void {
  useEffect(() => {
    openScreens += 1;
    return () => {
      openScreens -= 1;
    };
  }, []);
}

/**
 * Leads to the sign-in. Who is on the way already keeps what was typed: a browser may load the
 * page anew while its user looks for the code in the mail.
 */
export function showSignIn(): void {
  if (openScreens === 0) startOver('/setting/sign-in');
}
