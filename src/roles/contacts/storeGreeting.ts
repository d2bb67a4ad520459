import { reportError } from '@/core/diagnostics';
import type { Contact, LastMessageInfo, LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { writeMessagesToDatabase } from '@/store/sync';

/**
 * Returns what the list of chats shows for a new chat, whose only message is the role's greeting.
 * Pass the same `createdAt` to `storeGreeting`.
 */
export function createLastMessageFields(
  greeting: string | undefined,
  createdAt: number,
): Partial<Contact> {
  const lastMessage = greeting?.trim();
  // An empty chat has an empty preview. Undefined would mean that the preview is not loaded yet.
  if (!lastMessage) return { lastMessage: '', lastMessageTime: createdAt };
  const preview: LastMessageInfo = {
    lastMessage,
    lastMessageTime: createdAt,
    lastMessageRole: 'assistant',
    lastMessageType: 'text',
  };
  return { ...preview, lastAssistantMessage: preview };
}

/**
 * Stores a new role's greeting as its first message. Never rejects: if the database fails,
 * `writeMessagesToDatabase` stores the message later.
 */
export async function storeGreeting(
  chatId: string,
  greeting: string | undefined,
  createdAt: number,
): Promise<void> {
  const content = greeting?.trim();
  if (!content) return;
  const message: LocalMessage = {
    id: createId(),
    role: 'assistant',
    content: JSON.stringify({ type: 'text', content }),
    createdAt,
    syncStatus: 'pending',
  };
  await writeMessagesToDatabase(chatId, { added: [message] }).catch((error: unknown) =>
    reportError(error, { module: 'roles', operation: 'storeGreeting' }),
  );
}
