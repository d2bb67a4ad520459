import { logger } from '@/core/diagnostics';
import { getSessionGeneration } from '@/core/events';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { filterPendingTransferMessages } from '../../behaviours/pendingMessages';
import { deleteMessagesOnServer } from '../delivery/deleteMessages';
import type { ReplyInput } from '../types';
import { getChatReplies } from './ChatReplies';
import { generateReply } from './generateReply';

async function deleteReplies(chatId: string, messageId: string): Promise<void> {
  if (!shouldUseDatabase(chatId)) return;
  try {
    const deleted = await MessageRepository.deleteAfter(chatId, messageId);
    const ids = deleted.map(({ id }) => id);
    void deleteMessagesOnServer(chatId, ids);
  } catch (error) {
    logger.error('Failed to delete messages from local DB:', error);
  }
}

/** Takes back what the role said to the user's last message, and has it answer anew. */
export async function retryReply(input: ReplyInput): Promise<void> {
  const { contact, messages } = input;
  const last = messages.findLastIndex(({ role }) => role === 'user');
  const question = messages[last];
  if (!contact || !question) return;

  const kept = messages.slice(0, last + 1);
  const chat = getChatReplies(contact.id);
  chat.skipDisplays();
  chat.setMessages(() => kept);
  input.updateContactPendingTransfers({
    type: 'delete',
    deletePendingTransferMessages: filterPendingTransferMessages(messages.slice(last + 1)),
  });
  const session = getSessionGeneration();
  await deleteReplies(contact.id, question.id);
  if (getSessionGeneration() === session) await generateReply(input, { allMsgs: kept });
}
