import { EVENTS, listen } from '@/core/events';

/** Only written by `trackContactsLoaded`, which runs until the app is closed. */
let hasLoadedContacts = false;

/**
 * Whether the contacts of the session are loaded. For code that starts too late to receive the
 * event `CONTACTS_INITIALIZED`.
 */
export const areContactsLoaded = (): boolean => hasLoadedContacts;

/** Starts to track whether the contacts are loaded. Returns a function that stops this. */
export function trackContactsLoaded(): () => void {
  const unsubscribeLoaded = listen(EVENTS.CONTACTS_INITIALIZED, () => {
    hasLoadedContacts = true;
  });
  const unsubscribeLogout = listen(EVENTS.LOGOUT, () => {
    hasLoadedContacts = false;
  });
  return () => {
    unsubscribeLoaded();
    unsubscribeLogout();
  };
}
