import { createMessage } from '@/ai';
import type { Contact, LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';
import { loadChat } from '../reading/loadChat';

interface OwnMessage {
  /** The role that gets it, or what is known of the group. */
  contact?: Pick<Contact, 'blocked' | 'lastMessageTime'>;
  syncStatus: 'local' | 'pending';
}

/** Makes new messages of the user, and shows them below all others. */
export function showOwnMessages(
  chat: OpenChat,
  contents: string[],
  { contact, syncStatus }: OwnMessage,
): LocalMessage[] {
  const { messages: shown, unreadMessageIds, hasNewer } = chat.getView();
  // What they follow may come from a device whose clock is ahead, and be on no screen.
  const lastTime = Math.max(shown.at(-1)?.createdAt ?? 0, contact?.lastMessageTime ?? 0);
  const messages = contents.map((content, place): LocalMessage => {
    const message = createMessage('user', content, {
      blockedWhenSent: contact?.blocked ?? false,
      syncStatus,
    });
    return { ...message, createdAt: Math.max(message.createdAt, lastTime + 1) + place };
  });
  chat.change({
    messages: hasNewer ? messages : [...shown, ...messages],
    unreadMessageIds: [...unreadMessageIds, ...messages.map(({ id }) => id)],
  });
  if (hasNewer) leaveTarget(chat);
  return messages;
}

export const showOwnMessage = (chat: OpenChat, content: string, own: OwnMessage): LocalMessage =>
  showOwnMessages(chat, [content], own)[0]!;

/** What the user writes stands after the newest messages, and not after the old ones on screen. */
function leaveTarget(chat: OpenChat): void {
  chat.targetId = undefined;
  chat.newestLoadedId = undefined;
  chat.hasPagedBack = false;
  chat.change({ hasNewer: false, hasMore: true });
  void loadChat(chat);
}
