import { useEffect } from 'react';
import { reportError } from '@/core/diagnostics';
import { EVENTS, getSessionSignal, listenToEvent } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import type { LocalMessage } from '@/model';
import { useIsConnected } from '@/platform/network';
import { getAll, isDatabaseInitialized, MessageRepository, type MessageRow } from '@/store';
import { createChatControllerWithoutScreen } from '../ChatController';
import { moderateTexts } from './textModeration';

/**
 * When to try to upload the texts, in milliseconds after the network returns. There are several
 * attempts, since the first requests may still fail.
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
    // Try again when the message database is ready (`KV_MIGRATION_COMPLETED`), because the texts
    // are read from the database.
    const stopListening = listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, send);
    return () => {
      timers.forEach(clearTimeout);
      stopListening();
    };
  }, [isOnline]);
}

interface ChatWithUnsentMessages {
  chatId: string;
  /** Sorted from old to new. */
  messages: LocalMessage[];
}

/**
 * Reads the user's messages with the status "local" from all chats. Most of them are texts that
 * wait for moderation, but images and recordings can have this status, too.
 */
async function readChatsWithUnsentMessages(): Promise<ChatWithUnsentMessages[]> {
  const rows = await getAll<Pick<MessageRow, 'id' | 'chat_id'>>(
    "SELECT id, chat_id FROM messages WHERE sync_status = 'local' AND role = 'user'",
  );
  const messages = await MessageRepository.getByIds(rows.map(({ id }) => id));
  messages.sort((a, b) => a.createdAt - b.createdAt);
  const chatIdsByMessage = new Map(rows.map((row) => [row.id, row.chat_id]));
  return [...new Set(chatIdsByMessage.values())].map((chatId) => ({
    chatId,
    messages: messages.filter(({ id }) => chatIdsByMessage.get(id) === chatId),
  }));
}

/**
 * Sends the unsent texts of all chats to moderation, and uploads the approved ones. The roles reply
 * when their chats are next opened. Never rejects.
 */
export async function sendUnsentTexts(): Promise<void> {
  if (!isDatabaseInitialized()) return;
  const signal = getSessionSignal();
  try {
    const unsent = await readChatsWithUnsentMessages();
    if (signal.aborted) return;
    for (const { chatId, messages } of unsent) {
      // Skip chats without a server conversation, since their messages cannot be uploaded yet.
      if (!getCidByChatId(chatId)) continue;
      // Do not use the controller of an open screen, because the screen may not have loaded these
      // texts yet.
      void moderateTexts(createChatControllerWithoutScreen(chatId), { messages });
    }
  } catch (error) {
    reportError(error, { module: 'unsentTexts', operation: 'sendUnsentTexts' });
  }
}
