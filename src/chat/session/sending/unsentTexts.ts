import { useEffect } from 'react';
import { isAwaitingModeration } from '@/ai';
import { reportError } from '@/core/diagnostics';
import { getSessionSignal, onMessageDatabaseReady } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import type { LocalMessage } from '@/model';
import { useIsConnected } from '@/platform/network';
import { getAll, isDatabaseInitialized, rowToMessage, type MessageRow } from '@/store';
import { createChatControllerWithoutScreen } from '../ChatController';
import { moderateTexts } from './textModeration';

/**
 * The times of the upload attempts, in milliseconds after the network returns. There are several
 * attempts, since the first requests may still fail. Texts that remain are sent when the network
 * returns again, or when their chat opens.
 */
const UPLOAD_ATTEMPT_DELAYS_MS = [0, 5_000, 30_000, 120_000];

/**
 * When the network returns, uploads texts that were written offline, including those of closed
 * chats.
 */
export function useUploadUnsentTexts(): void {
  const isOnline = useIsConnected();
  useEffect(() => {
    if (!isOnline) return undefined;
    const send = () => void sendUnsentTexts();
    const timers = UPLOAD_ATTEMPT_DELAYS_MS.map((delay) => setTimeout(send, delay));
    // `sendUnsentTexts` does nothing until the database is open, so call it again then.
    const stopListening = onMessageDatabaseReady(send);
    return () => {
      timers.forEach(clearTimeout);
      stopListening();
    };
  }, [isOnline]);
}

/** Reads the texts that wait for moderation. Returns them by chat id, from old to new. */
async function readUnsentTextsByChat(): Promise<Map<string, LocalMessage[]>> {
  const rows = await getAll<MessageRow>(
    "SELECT * FROM messages WHERE sync_status = 'local' AND role = 'user' ORDER BY created_at",
  );
  const textsByChat = new Map<string, LocalMessage[]>();
  for (const row of rows) {
    const message = rowToMessage(row);
    // Skip images and recordings, which the query also finds.
    if (!isAwaitingModeration(message)) continue;
    textsByChat.set(row.chat_id, [...(textsByChat.get(row.chat_id) ?? []), message]);
  }
  return textsByChat;
}

/**
 * Sends the unsent texts of all chats to moderation, and uploads the approved ones. The roles reply
 * when their chats are next opened. Calls may overlap, because `moderateTexts` skips texts that are
 * already being moderated. Never rejects.
 */
export async function sendUnsentTexts(): Promise<void> {
  if (!isDatabaseInitialized()) return;
  const signal = getSessionSignal();
  try {
    const textsByChat = await readUnsentTextsByChat();
    if (signal.aborted) return;
    // Skip chats without a server conversation, since their messages cannot be uploaded yet.
    const uploadable = [...textsByChat].filter(([chatId]) => getCidByChatId(chatId));
    // Do not use the controllers of open screens, because the screens may not have loaded these
    // texts yet.
    await Promise.all(
      uploadable.map(([chatId, texts]) =>
        moderateTexts(createChatControllerWithoutScreen(chatId), texts),
      ),
    );
  } catch (error) {
    reportError(error, { module: 'unsentTexts', operation: 'sendUnsentTexts' });
  }
}
