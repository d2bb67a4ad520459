import { useEffect } from 'react';
import { createChildController, EVENTS, getSessionSignal, listen } from '@/core/events';
import { getBindCidReadyEmitted, getContacts, store } from '@/core/state';
import { subscribeNetwork } from '@/platform/network';
import { arePreviewsAwaitedAtom } from './awaitedPreviews';
import {
  bindConversations,
  createMissingBots,
  lacksConversation,
  mergeServerContacts,
} from './bindContacts';
import { fillPreviews, isUnheard } from './fillPreviews';

/** Between two tries to bind a chat. */
const PAUSE = 30_000;

const isAnyUnbound = (): boolean => getContacts().some(lacksConversation);

/**
 * Brings the roles and the server together whenever the contacts have been read, and keeps at it
 * for as long as a chat lacks its conversation or its last words.
 */
export function startBindingContacts(): () => void {
  let run = createChildController(getSessionSignal());
  let pass: Promise<void> | undefined;
  let areEmptyChatsKnown = false;

  async function bindChats(signal: AbortSignal): Promise<void> {
    await bindConversations(signal);
    if (signal.aborted) return;
    const isAllKnown = await fillPreviews(signal, !areEmptyChatsKnown);
    if (signal.aborted) return;
    areEmptyChatsKnown ||= isAllKnown;
    store.set(arePreviewsAwaitedAtom, false);
  }

  async function bringTogether(signal: AbortSignal): Promise<void> {
    // A new device has its roles from the sign-in, and shows them when it knows their last words.
    if (isAnyUnbound()) await bindChats(signal);
    if (!signal.aborted) await mergeServerContacts(signal);
    if (!signal.aborted) await createMissingBots(signal);
    if (!signal.aborted) await bindChats(signal);
  }

  /** One pass follows the other, and sees what that has brought. */
  function begin(work: (signal: AbortSignal) => Promise<void>): void {
    if (run.signal.aborted) run = createChildController(getSessionSignal());
    const { signal } = run;
    const own = (pass ?? Promise.resolve())
      .then(() => (!signal.aborted ? work(signal) : undefined))
      .finally(() => {
        if (pass === own) pass = undefined;
      });
    pass = own;
  }

  function tryAgain(): void {
    const isDone = !isAnyUnbound() && !getContacts().some(isUnheard);
    if (!pass && getBindCidReadyEmitted() && !isDone) begin(bindChats);
  }

  function forget(): void {
    run.abort();
    pass = undefined;
    areEmptyChatsKnown = false;
  }

  const timer = setInterval(tryAgain, PAUSE);
  const stops = [
    () => clearInterval(timer),
    subscribeNetwork((connected) => connected && tryAgain()),
    listen(EVENTS.CONTACTS_INITIALIZED, () => {
      if (isAnyUnbound()) store.set(arePreviewsAwaitedAtom, true);
      begin(bringTogether);
    }),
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
