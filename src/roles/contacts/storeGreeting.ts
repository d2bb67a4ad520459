import { reportError } from '@/core/diagnostics';
import type { Contact, LastMessageInfo } from '@/model';
import { createId } from '@/platform/ids';
import { MessageRepository } from '@/store';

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

/** The role is there already, so that it goes on without its first words if they are lost. */
export async function storeGreeting(
  chatId: string,
  greeting: string | undefined,
  createdAt: number,
): Promise<void> {
  const content = greeting?.trim();
  if (!content) return;
  try {
    await MessageRepository.insert(chatId, {
      id: createId(),
      role: 'assistant',
      content: JSON.stringify({ type: 'text', content }),
      createdAt,
      syncStatus: 'pending',
    });
  } catch (error) {
    reportError(error, { module: 'roles', operation: 'storeGreeting' });
  }
}
