import { createId } from '@/platform/ids';

let sessionId = '';
let openScreens = 0;
let endTimer: ReturnType<typeof setTimeout> | undefined;

/**
 * Returns the session id for analytics. Search screens that follow each other share one session.
 */
export const getSearchSessionId = (): string => sessionId;

export function enterSearch(): string {
  clearTimeout(endTimer);
  sessionId ||= createId();
  openScreens += 1;
  return sessionId;
}

/** Ends the session after a short delay, unless another search screen opens. */
export function leaveSearch(): void {
  openScreens = Math.max(0, openScreens - 1);
  clearTimeout(endTimer);
  endTimer = setTimeout(() => {
    if (openScreens === 0) sessionId = '';
  }, 0);
}
