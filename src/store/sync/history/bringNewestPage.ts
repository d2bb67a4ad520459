import { logger } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import { getConversationId } from '../../chats';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { MessageRepository } from '../../messages/MessageRepository';
import { ServerHistory } from './ServerHistory';

/**
 * Brings the newest messages of a chat that this device has never opened, for a role that is about
 * to write there. It never rejects: without the server the chat stays empty.
 */
export async function bringNewestPage(chatId: string): Promise<void> {
  const cid = getConversationId(chatId);
  if (!cid || !shouldUseDatabase(chatId)) return;
  const signal = getChatSignal(chatId);
  try {
    if ((await MessageRepository.getCount(chatId)) > 0) return;
    const history = new ServerHistory({ chatId, cid }, { signal });
    await history.readBefore(Infinity);
  } catch (error) {
    if (!signal.aborted) logger.warning(`[sync] Chat ${chatId} stays unread:`, error);
  }
}
