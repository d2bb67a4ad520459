import { useEffect } from 'react';
import { EVENTS, getSessionGeneration, listen } from '@/core/events';
import {
  bindConversations,
  createMissingBots,
  fillPreviewsWhenMissing,
  mergeServerContacts,
} from './bindContacts';

/** Brings the roles and the server together, once in every session. */
export function startBindingContacts(): () => void {
  let run = 0;
  let hasStarted = false;
  let stopWaiting = () => {};

  async function bind(): Promise<void> {
    const [ownRun, session] = [run, getSessionGeneration()];
    const isCurrent = () => ownRun === run && session === getSessionGeneration();

    await mergeServerContacts(isCurrent);
    if (!isCurrent() || hasStarted) return;
    hasStarted = true;
    await createMissingBots(isCurrent);
    if (isCurrent()) await bindConversations(isCurrent);
    if (isCurrent()) stopWaiting = fillPreviewsWhenMissing(isCurrent);
  }

  function forget(): void {
    run += 1;
    hasStarted = false;
    stopWaiting();
  }

  const stops = [
    listen(EVENTS.CONTACTS_INITIALIZED, () => void bind()),
    listen(EVENTS.LOGOUT, forget),
  ];
  return () => {
    forget();
    stops.forEach((stop) => stop());
  };
}

/** Mounted once, before the session is checked, so that it hears when the contacts are there. */
export function useBindContactCid(): void {
  useEffect(startBindingContacts, []);
}
