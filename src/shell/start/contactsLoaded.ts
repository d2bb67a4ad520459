import { EVENTS, listen } from '@/core/events';

/** Only written by `trackContactsLoaded`, which runs until the app is closed. */
let areLoaded = false;

/**
 * Whether the contacts of the session are loaded. For code that starts too late to receive the
 * event `CONTACTS_INITIALIZED`.
 */
export const areContactsLoaded = (): boolean => areLoaded;

/** Starts to track whether the contacts are loaded. Returns a function that stops this. */
export function trackContactsLoaded(): () => void {
  const unsubscribeLoaded = listen(EVENTS.CONTACTS_INITIALIZED, () => {
    areLoaded = true;
  });
  const unsubscribeLogout = listen(EVENTS.LOGOUT, () => {
    areLoaded = false;
  });
  return () => {
    unsubscribeLoaded();
    unsubscribeLogout();
  };
}
