import { reportError } from '@/core/diagnostics';
import type { Contact, LastMessageInfo, LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { writeMessages } from '@/store/sync';

/** What the list of chats shows of a role that has only said its greeting. */
export function greetingPreview(greeting: string | undefined, now: number): Partial<Contact> {
  const lastMessage = greeting?.trim();
  // Nothing was said, which is another thing than not knowing what was.
  if (!lastMessage) return { lastMessage: '' };
  const preview: LastMessageInfo = {
    lastMessage,
    lastMessageTime: now,
    lastMessageRole: 'assistant',
    lastMessageType: 'text',
  };
  return { ...preview, lastAssistantMessage: preview };
}

/** The first words of a new role. What the database does not take now is safe, and follows later. */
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
  await writeMessages(chatId, { added: [message] }).catch((error: unknown) =>
    reportError(error, { module: 'roles', operation: 'storeGreeting' }),
  );
}
