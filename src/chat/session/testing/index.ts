import { apiClient } from '@/core/api';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { LocalMessage } from '@/model';
import type { BackendMessage, ServerMessagePage } from '@/store/sync';
import { FakeServer, startAccount, userText } from '@/store/sync/testing';
import { OpenChat } from '../OpenChat';

/** The server with pages of one chat's messages. The API client has to be a mock. */
export class ChatServer extends FakeServer {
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

  /** The user has written these on another device. */
  hold(times: number[], changes: Partial<BackendMessage> = {}): void {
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
    // A place after a time, for those that have the same one.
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

/** A signed-in user whose one chat is stored on the device only in part, or not at all. */
export async function startChatAccount({ hasConversation = true } = {}): Promise<void> {
  localStorage.clear();
  await startAccount();
  SyncStorage.setItem(STORAGE_KEYS.DB_MIGRATED, 'true');
  if (hasConversation) return;
  setContacts((contacts) => contacts.map((contact) => ({ ...contact, cid: undefined })));
}

export function openChat(targetId?: string): OpenChat {
  const chat = new OpenChat('chat', targetId);
  chat.open();
  return chat;
}

/** Messages of the user that both sides have, named after their times. */
export const textsAt = (times: number[], changes: Partial<LocalMessage> = {}): LocalMessage[] =>
  times.map((time) => userText(`m${time}`, { createdAt: time, syncStatus: 'synced', ...changes }));

export const range = (from: number, to: number): number[] =>
  Array.from({ length: to - from + 1 }, (_, i) => from + i);
