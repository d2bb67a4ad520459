import type { LocalMessage } from '@/model';
import { updateListStateForMessage } from '../delivery/chatListState';
import { updateMoneyOfferedByRoleToUser } from '../delivery/updateMoneyOfferedByRoleToUser';
import type { ReplyContext } from './replyContext';

type ChatOfRole = Pick<
  ReplyContext,
  'chat' | 'contact' | 'profile' | 'callbacks' | 'syncMultipleMessages'
>;

/** Shows a stored message of the role in the chat and in the chat list. */
function showMessage(
  { chat, contact, profile, callbacks }: ChatOfRole,
  message: LocalMessage,
): void {
  chat.screens.showMessage(message);
  updateListStateForMessage(message, contact.id, profile.id);
  callbacks.handleAutoTranslate?.(message);
}

/**
 * Shows the messages of a stored reply one after another, with simulated typing delays. Call
 * `chat.hide` first. After the last message, the typing indicator disappears.
 */
export function showReply(context: ReplyContext): void {
  const { attempt, chat, isStoryMode } = context;
  const showUnlessCancelled = (message: LocalMessage) => {
    if (!attempt.cancelReason) showMessage(context, message);
  };
  // In story mode, the reply is a single message, which needs no typing delay.
  chat.display(attempt, showUnlessCancelled, { hasTypingDelays: !isStoryMode });
}

/** Shows stored red packets (gifts of money) immediately, and uploads them. */
export function showRedPackets(chatOfRole: ChatOfRole, redPackets: LocalMessage[]): void {
  const { contact, syncMultipleMessages } = chatOfRole;
  updateMoneyOfferedByRoleToUser(contact.id, 'add', redPackets);
  redPackets.forEach((message) => showMessage(chatOfRole, message));
  // Do not wait for the upload. The promise never rejects, and failed uploads are repeated later.
  void syncMultipleMessages(redPackets);
}
