import { useEffect } from 'react';
import { EVENTS, getSessionSignal, listen } from '@/core/events';
import { activeChatContactIdAtom, getContacts, store } from '@/core/state';
import type { Contact } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { refreshPreviews } from './refreshPreviews';

function catchUp(isAffected: (contact: Contact) => boolean): void {
  void refreshPreviews({ isAffected, signal: getSessionSignal(), onlyNewer: true });
}

/** Of an answer that the end of the app cut off, the list may know nothing yet, or half of it. */
function catchUpWithAnswers(): void {
  const newest = Math.max(...getContacts().map(({ lastMessageTime = 0 }) => lastMessageTime));
  catchUp(
    ({ lastMessageRole, lastMessageTime }) =>
      lastMessageRole === 'user' || lastMessageTime === newest,
  );
}

/**
 * An open chat keeps its own preview, from the messages that it shows. An answer that came further
 * down joins the list when the chat is left, and one that the end of the app cut off at the next
 * start.
 */
export function usePreviewsOfLeftChats(): void {
  useEffect(() => {
    if (isDatabaseInitialized()) catchUpWithAnswers();
    let openId = store.get(activeChatContactIdAtom);
    const stops = [
      listen(EVENTS.KV_MIGRATION_COMPLETED, catchUpWithAnswers),
      store.sub(activeChatContactIdAtom, () => {
        const leftId = openId;
        openId = store.get(activeChatContactIdAtom);
        if (leftId && leftId !== openId) catchUp(({ id }) => id === leftId);
      }),
    ];
    return () => stops.forEach((stop) => stop());
  }, []);
}
