import { useEffect } from 'react';
import { EVENTS, getSessionSignal, listenToEvent } from '@/core/events';
import { activeChatContactIdAtom, getContacts, store } from '@/core/state';
import type { Contact } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { refreshPreviews } from './refreshPreviews';

/** Updates previews that are older than the latest message on this device. */
function updateOutdatedPreviews(isAffected: (contact: Contact) => boolean): void {
  void refreshPreviews({ isAffected, signal: getSessionSignal(), onlyIfOutdated: true });
}

/**
 * Updates previews that are outdated because the app was closed while it was storing a reply. Such
 * a preview shows the user's message. In the chat with the newest message, it can also show only a
 * part of the reply.
 */
function updatePreviewsAfterStart(): void {
  const newestTime = Math.max(...getContacts().map(({ lastMessageTime = 0 }) => lastMessageTime));
  updateOutdatedPreviews(
    ({ lastMessageRole, lastMessageTime }) =>
      lastMessageRole === 'user' || lastMessageTime === newestTime,
  );
}

/**
 * Updates previews that an open chat could not update. The preview of an open chat comes from the
 * messages that its screen has loaded. If newer replies are not loaded, the preview lacks them
 * until the user leaves the chat.
 */
export function useMissedPreviews(): void {
  useEffect(() => {
    // If the database is still closed, the event below is emitted when it opens.
    if (isDatabaseInitialized()) updatePreviewsAfterStart();
    return listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, updatePreviewsAfterStart);
  }, []);

  useEffect(() => {
    let openChatId = store.get(activeChatContactIdAtom);
    return store.sub(activeChatContactIdAtom, () => {
      const previousChatId = openChatId;
      openChatId = store.get(activeChatContactIdAtom);
      if (!previousChatId || previousChatId === openChatId) return;
      updateOutdatedPreviews(({ id }) => id === previousChatId);
    });
  }, []);
}
