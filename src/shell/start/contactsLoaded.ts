import { EVENTS, listenToEvent } from '@/core/events';

let hasLoadedContacts = false;

/**
 * Whether the contacts of the current session are loaded. The event `CONTACTS_INITIALIZED` reports
 * the same, but code that starts after the event would miss it.
 */
export const areContactsLoaded = (): boolean => hasLoadedContacts;

/** Keeps `areContactsLoaded` up to date. Returns a function that stops this. */
export function trackWhetherContactsAreLoaded(): () => void {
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
