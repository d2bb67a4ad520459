import { useEffect } from 'react';
import { EVENTS, listen, startSessionWork } from '@/core/events';
import { getBindCidReadyEmitted, getContacts, store } from '@/core/state';
import { subscribeNetwork } from '@/platform/network';
import { arePreviewsAwaitedAtom } from './awaitedPreviews';
import {
  bindConversations,
  createMissingBots,
  lacksConversation,
  mergeServerContacts,
  type IsCurrent,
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
  let run = 0;
  let pass: Promise<void> | undefined;
  let areEmptyChatsKnown = false;

  async function bindChats(isCurrent: IsCurrent): Promise<void> {
    await bindConversations(isCurrent);
    if (!isCurrent()) return;
    const isAllKnown = await fillPreviews(isCurrent, !areEmptyChatsKnown);
    if (!isCurrent()) return;
    areEmptyChatsKnown ||= isAllKnown;
    store.set(arePreviewsAwaitedAtom, false);
  }

  async function bringTogether(isCurrent: IsCurrent): Promise<void> {
    // A new device has its roles from the sign-in, and shows them when it knows their last words.
    if (isAnyUnbound()) await bindChats(isCurrent);
    if (isCurrent()) await mergeServerContacts(isCurrent);
    if (isCurrent()) await createMissingBots(isCurrent);
    if (isCurrent()) await bindChats(isCurrent);
  }

  /** One pass follows the other, and sees what that has brought. */
  function begin(work: (isCurrent: IsCurrent) => Promise<void>): void {
    const { isOutlived } = startSessionWork();
    const ownRun = run;
    const isCurrent = () => ownRun === run && !isOutlived();
    const own = (pass ?? Promise.resolve())
      .then(() => (isCurrent() ? work(isCurrent) : undefined))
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
    run += 1;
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
