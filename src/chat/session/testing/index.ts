import { apiClient } from '@/core/api';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import type { BackendMessage, ServerMessagePage } from '@/store/sync';
import { createUserTextMessage, FakeChatServer, signInTestUser } from '@/store/sync/testing';
import { ChatController } from '../ChatController';

/**
 * A fake server that returns the messages of one chat page by page. Replaces the methods of
 * `apiClient`, so tests must mock `apiClient`.
 */
export class PagedFakeChatServer extends FakeChatServer {
  clearMessagesTs?: number;

  constructor() {
    super();
    Object.assign(apiClient, this.client, {
      get: async (path: string, query: Record<string, string>) => {
        const reply = await this.client.get(path, query);
        if (path.endsWith('/details')) return { clearMessagesTs: this.clearMessagesTs };
        return path.endsWith('/actions') ? this.readPage(query) : reply;
      },
    });
  }

  /** Adds messages that the user has written on another device, with these times. */
  addMessages(times: number[], changes: Partial<BackendMessage> = {}): void {
    for (const time of times) {
      const id = changes.clientMessageId ?? `m${time}`;
      this.messages.set(id, {
        clientMessageId: id,
        clientMessageTs: time,
        senderId: 'user',
        senderType: 'USER',
        content: { type: 'text', content: `server words of m${time}` },
        ...changes,
      });
    }
  }

  private readPage({ loadMoreKey, limit }: Record<string, string>): ServerMessagePage {
    // The key consists of a time and a count, such as "500_20": return the messages before the time
    // 500, without the first 20, which earlier pages contained.
    const [before, skipped = 0] = (loadMoreKey || 'Infinity').split('_').map(Number);
    const older = [...this.messages.values()]
      .filter(({ clientMessageTs }) => clientMessageTs < before!)
      .sort((a, b) => b.clientMessageTs - a.clientMessageTs)
      .slice(skipped);
    const messages = older.slice(0, Number(limit));
    return {
      messages: messages.map((message) => ({
        ...message,
        messageId: `server-${message.clientMessageId}`,
        isRecalled: this.recalledIds.has(message.clientMessageId),
      })),
      hasMore: older.length > messages.length,
      loadMoreKey: `${before}_${skipped + messages.length}`,
    };
  }
}

/** Signs in a user with one chat. Tests add its messages to the device and to the server. */
export async function signInWithTestChat({ hasConversation = true } = {}): Promise<void> {
  localStorage.clear();
  await signInTestUser();
  SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
  if (hasConversation) return;
  setContacts((contacts) => contacts.map((contact) => ({ ...contact, cid: undefined })));
}

export function openTestChat(targetMessageId?: string): ChatController {
  const chat = new ChatController('chat', targetMessageId);
  chat.open();
  return chat;
}

/**
 * Creates user messages with these times. Messages with the same time have the same id, so that
 * tests can add the same message to the device and to the server.
 */
export const createUserMessagesWithTimes = (
  times: number[],
  changes: Partial<LocalMessage> = {},
): LocalMessage[] =>
  times.map((time) =>
    createUserTextMessage(`m${time}`, { createdAt: time, syncStatus: 'synced', ...changes }),
  );

export const range = (from: number, to: number): number[] =>
  Array.from({ length: to - from + 1 }, (_, i) => from + i);
