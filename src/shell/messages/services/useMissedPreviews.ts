import { useEffect } from 'react';
import { EVENTS, getSessionSignal, listen } from '@/core/events';
import { activeChatContactIdAtom, getContacts, store } from '@/core/state';
import type { Contact } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { refreshPreviews } from './refreshPreviews';

/** Updates previews that are older than the latest message on this device. */
function updatePreviews(isAffected: (contact: Contact) => boolean): void {
  void refreshPreviews({ isAffected, signal: getSessionSignal(), onlyIfOutdated: true });
}

/**
 * Updates the previews that can be outdated because the app was closed while a reply was stored.
 * Such a preview shows the user's message, or, in the chat with the newest message, a part of the
 * reply.
 */
function updatePreviewsAfterStart(): void {
  const newestTime = Math.max(...getContacts().map(({ lastMessageTime = 0 }) => lastMessageTime));
  updatePreviews(
    ({ lastMessageRole, lastMessageTime }) =>
      lastMessageRole === 'user' || lastMessageTime === newestTime,
  );
}

/**
 * Updates previews that the chat screen has missed. An open chat derives its preview from the
 * messages that it has loaded, so replies below them are missing until the user leaves the chat.
 */
export function useMissedPreviews(): void {
  useEffect(() => {
    // If the database is not open yet, the event below follows later.
    if (isDatabaseInitialized()) updatePreviewsAfterStart();
    return listen(EVENTS.KV_MIGRATION_COMPLETED, updatePreviewsAfterStart);
  }, []);

  useEffect(() => {
    let openChatId = store.get(activeChatContactIdAtom);
    return store.sub(activeChatContactIdAtom, () => {
      const previousChatId = openChatId;
      openChatId = store.get(activeChatContactIdAtom);
      if (!previousChatId || previousChatId === openChatId) return;
      updatePreviews(({ id }) => id === previousChatId);
    });
  }, []);
}
