import { useEffect } from 'react';
import { onMessageDatabaseReady } from '@/core/events';
import { activeChatContactIdAtom, atomStore, getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { refreshChatPreviews } from './refreshChatPreviews';

/** The maximum time that the app needs to show all messages of a reply, one after another. */
const MAX_REPLY_DISPLAY_MS = 5 * 60_000;

/**
 * Updates previews that may be outdated because the app was closed before it had shown all messages
 * of a reply. Such a preview shows the user's message or an earlier message of the reply.
 */
function updatePreviewsAfterAppStart(): void {
  // If the app was closed during a reply, the preview of that chat is one of the newest. Leave out
  // the official assistant, because its announcements may have arrived later.
  const roles = getContacts().filter(({ id }) => id !== OFFICIAL_ASSISTANT_ID);
  const newestTime = Math.max(...roles.map(({ lastMessageTime = 0 }) => lastMessageTime));
  const mayLackReply = ({ lastMessageRole, lastMessageTime = 0 }: Contact): boolean =>
    lastMessageRole === 'user' || lastMessageTime >= newestTime - MAX_REPLY_DISPLAY_MS;
  void refreshChatPreviews(mayLackReply);
}

/**
 * Updates outdated previews after the app starts, and when the user leaves a chat. The preview of
 * an open chat shows the last loaded message, which may not be the newest.
 */
export function useUpdateChatPreviewsToLastMessage(): void {
  useEffect(() => {
    updatePreviewsAfterAppStart();
    return onMessageDatabaseReady(updatePreviewsAfterAppStart);
  }, []);

  useEffect(() => {
    let openChatId = atomStore.get(activeChatContactIdAtom);
    return atomStore.sub(activeChatContactIdAtom, () => {
      const previousChatId = openChatId;
      openChatId = atomStore.get(activeChatContactIdAtom);
      if (!previousChatId || previousChatId === openChatId) return;
      void refreshChatPreviews(({ id }) => id === previousChatId);
    });
  }, []);
}
