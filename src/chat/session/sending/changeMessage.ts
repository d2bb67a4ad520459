import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';

/** Changes one message of the list, if it is there. */
export function changeShown(
  { latest: chat }: OpenChat,
  messageId: string,
  change: (message: LocalMessage) => LocalMessage,
): void {
  chat.setMessages((messages) =>
    messages.map((message) => (message.id === messageId ? change(message) : message)),
  );
}

/**
 * Has a message of the list say something else, as the store is about to. Whatever was read before
 * then is older, and does not take it back.
 */
export const changeContent = (
  chat: OpenChat,
  messageId: string,
  changes: Pick<LocalMessage, 'content'> & Partial<LocalMessage>,
): void =>
  changeShown(chat, messageId, (message) => ({
    ...message,
    ...changes,
    version: (message.version ?? 1) + 1,
  }));
