import { EVENTS, listen } from '@/core/events';

let areThere = false;

/** For those who start too late to hear of it. */
export const areContactsThere = (): boolean => areThere;

/** Remembers from now on whether the contacts of the session are there. */
export function watchContacts(): () => void {
  const stops = [
    listen(EVENTS.CONTACTS_INITIALIZED, () => void (areThere = true)),
    listen(EVENTS.LOGOUT, () => void (areThere = false)),
  ];
  return () => stops.forEach((stop) => stop());
}
