import { EVENTS, listenToEvent } from '@/core/events';

/** Changed only by the listeners of `trackContactsLoaded`. */
let hasLoadedContacts = false;

/**
 * Whether the contacts of the current session are loaded. Needed by code that may start only after
 * the event `CONTACTS_INITIALIZED`, and would therefore miss it.
 */
export const areContactsLoaded = (): boolean => hasLoadedContacts;

/** Tracks whether the contacts are loaded. Returns a function that stops the tracking. */
export function trackContactsLoaded(): () => void {
  const unsubscribeLoaded = listenToEvent(EVENTS.CONTACTS_INITIALIZED, () => {
    hasLoadedContacts = true;
  });
  const unsubscribeLogout = listenToEvent(EVENTS.LOGOUT, () => {
    hasLoadedContacts = false;
  });
  return () => {
    unsubscribeLoaded();
    unsubscribeLogout();
  };
}
