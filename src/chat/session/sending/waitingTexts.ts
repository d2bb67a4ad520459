import { useEffect } from 'react';
import { reportError } from '@/core/diagnostics';
import { EVENTS, getSessionSignal, listen } from '@/core/events';
import { getCidByChatId } from '@/core/state';
import { useIsConnected } from '@/platform/network';
import { getAll, isDatabaseInitialized, MessageRepository, type MessageRow } from '@/store';
import { OpenChat } from '../OpenChat';
import { releaseTexts } from './textChecks';

/** A network that has just returned may still fail the first requests. */
const PASSES = [0, 5_000, 30_000, 120_000];

/** Sends what was written without a network, also when its chat has been left since. */
export function useWaitingTexts(): void {
  const isOnline = useIsConnected();
  useEffect(() => {
    if (!isOnline) return undefined;
    const send = () => void sendWaitingTexts();
    const timers = PASSES.map((delay) => setTimeout(send, delay));
    // The message database is in service from then on.
    const stopListening = listen(EVENTS.KV_MIGRATION_COMPLETED, send);
    return () => {
      timers.forEach(clearTimeout);
      stopListening();
    };
  }, [isOnline]);
}

/**
 * Has the waiting texts of all chats checked and sent. Each role is asked for its reply when the
 * chat is on the screen, now or later.
 */
export async function sendWaitingTexts(): Promise<void> {
  if (!isDatabaseInitialized()) return;
  const signal = getSessionSignal();
  try {
    const rows = await getAll<Pick<MessageRow, 'id' | 'chat_id'>>(
      "SELECT id, chat_id FROM messages WHERE sync_status = 'local' AND role = 'user'",
    );
    const chatIds = new Map(rows.map((row) => [row.id, row.chat_id]));
    const messages = await MessageRepository.getByIds([...chatIds.keys()]);
    if (signal.aborted) return;
    messages.sort((a, b) => a.createdAt - b.createdAt);
    for (const chatId of new Set(chatIds.values())) {
      // What the server does not know yet has to wait for that.
      if (!getCidByChatId(chatId)) continue;
      const chat = new OpenChat(chatId);
      chat.setMessages(messages.filter(({ id }) => chatIds.get(id) === chatId));
      void releaseTexts(chat);
    }
  } catch (error) {
    reportError(error, { module: 'waitingTexts', operation: 'sendWaitingTexts' });
  }
}
