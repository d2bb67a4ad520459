import { useEffect } from 'react';
import { EVENTS, getSessionSignal, listenToEvent } from '@/core/events';
import { activeChatContactIdAtom, atomStore, getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { refreshChatPreviews } from './refreshChatPreviews';

/** Updates previews that are older than the latest message on this device. */
function updateOutdatedPreviews(isAffected: (contact: Contact) => boolean): void {
  void refreshChatPreviews({ isAffected, signal: getSessionSignal() });
}

/**
 * Updates previews that may be outdated because the app was closed before it had shown all messages
 * of a reply. Checks the previews that still show the user's message, and the newest preview, which
 * may not show the last message of the reply.
 */
function updatePreviewsAfterAppStart(): void {
  const newestTime = Math.max(...getContacts().map(({ lastMessageTime = 0 }) => lastMessageTime));
  updateOutdatedPreviews(
    ({ lastMessageRole, lastMessageTime }) =>
      lastMessageRole === 'user' || lastMessageTime === newestTime,
  );
}

/**
 * Updates outdated previews in the list of chats after the app starts, and when the user leaves a
 * chat. While a chat is open, its preview shows the last message that the screen has loaded, which
 * may not be the newest.
 */
export function useUpdateChatPreviewsToLastMessage(): void {
  useEffect(() => {
    // `KV_MIGRATION_COMPLETED` means that the database is ready. If the database is ready already,
    // update the previews immediately.
    if (isDatabaseInitialized()) updatePreviewsAfterAppStart();
    return listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, updatePreviewsAfterAppStart);
  }, []);

  useEffect(() => {
    let openChatId = atomStore.get(activeChatContactIdAtom);
    return atomStore.sub(activeChatContactIdAtom, () => {
      const previousChatId = openChatId;
      openChatId = atomStore.get(activeChatContactIdAtom);
      if (!previousChatId || previousChatId === openChatId) return;
      updateOutdatedPreviews(({ id }) => id === previousChatId);
    });
  }, []);
}
