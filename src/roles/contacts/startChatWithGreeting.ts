import { getServerTime } from '@/core/api/serverTime';
import { reportError } from '@/core/diagnostics';
import type { ContactListState, LastMessageInfo, LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { MessageRepository } from '@/store';
import { deleteAllChatMessages, writeMessagesToDatabase } from '@/store/sync';

type ChatStart =
  /** The chat contains only the greeting or is empty. The list of chats must show `preview`. */
  | { kind: 'started'; preview: ContactListState }
  /**
   * The chat was not changed, so that no messages are lost: the user has chatted with the role
   * after an earlier attempt to create it, or the database cannot be read.
   */
  | { kind: 'unchanged' };

/**
 * Stores a new role's first message. Replaces the greeting of an earlier attempt to create the
 * role. Never rejects, because the role can be created even if the database fails.
 */
export async function startChatWithGreeting(chatId: string, greeting = ''): Promise<ChatStart> {
  const isInUse = await mayHaveMessagesAfterGreeting(chatId);
  if (isInUse) return { kind: 'unchanged' };
  await deleteAllChatMessages(chatId);

  const text = greeting.trim();
  const createdAt = getServerTime();
  // An empty `lastMessage` marks an empty chat. Undefined would mean that the last message was
  // never fetched.
  if (!text) return { kind: 'started', preview: { lastMessage: '', lastMessageTime: createdAt } };
  await storeMessage(chatId, {
    id: createId(),
    role: 'assistant',
    content: JSON.stringify({ type: 'text', content: text }),
    createdAt,
    syncStatus: 'pending',
  });
  const message: LastMessageInfo = {
    lastMessage: text,
    lastMessageTime: createdAt,
    lastMessageRole: 'assistant',
    lastMessageType: 'text',
  };
  return { kind: 'started', preview: { ...message, lastAssistantMessage: message } };
}

async function mayHaveMessagesAfterGreeting(chatId: string): Promise<boolean> {
  try {
    const messageCount = await MessageRepository.getCount(chatId);
    const latestMessage = await MessageRepository.getLatest(chatId);
    return messageCount > 1 || latestMessage?.role === 'user';
  } catch {
    return true;
  }
}

async function storeMessage(chatId: string, message: LocalMessage): Promise<void> {
  try {
    await writeMessagesToDatabase(chatId, { added: [message] });
  } catch (error) {
    // The message is not lost: the offline queue contains it, and writes it later.
    reportError(error, { module: 'roles', operation: 'storeGreeting' });
  }
}
