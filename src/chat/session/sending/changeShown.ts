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
