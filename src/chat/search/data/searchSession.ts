import { createId } from '@/platform/ids';

let sessionId = '';
let openScreens = 0;
let endTimer: ReturnType<typeof setTimeout> | undefined;

/**
 * Returns the id of the current search session, for analytics events. The session continues while
 * the user moves from one search screen to another.
 */
export const getSearchSessionId = (): string => sessionId;

export function startOrContinueSearchSession(): string {
  clearTimeout(endTimer);
  sessionId ||= createId();
  openScreens += 1;
  return sessionId;
}

/**
 * Ends the search session after a short delay. If another search screen opens during the delay, the
 * session continues.
 */
export function endSearchSessionIfLastScreen(): void {
  openScreens = Math.max(0, openScreens - 1);
  clearTimeout(endTimer);
  endTimer = setTimeout(() => {
    if (openScreens === 0) sessionId = '';
  }, 0);
}
