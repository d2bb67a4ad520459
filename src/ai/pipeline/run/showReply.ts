import type { LocalMessage } from '@/model';
import { updateListStateForMessage } from '../delivery/chatListState';
import type { ReplyContext } from './replyContext';

/**
 * Shows the messages of a stored reply one after another, with simulated typing delays. Then ends
 * the attempt to get the reply, which hides the typing indicator.
 */
export function showReply(context: ReplyContext, messages: LocalMessage[]): void {
  const { attempt, isStoryMode } = context;
  const showUnlessCancelled = (message: LocalMessage) => {
    if (!attempt.isCancelled) showReplyMessage(context, message);
  };
  // In story mode, the reply is a single message, which needs no typing delay.
  const options = { hasTypingDelays: !isStoryMode };
  attempt.chat.display(attempt, messages, showUnlessCancelled, options);
}

/** Shows a message immediately, and updates the chat list. */
export function showReplyMessage(
  { attempt, contact, profile, callbacks }: ReplyContext,
  message: LocalMessage,
): void {
  attempt.chat.screens.showMessage(message);
  updateListStateForMessage(message, contact.id, profile.id);
  callbacks.handleAutoTranslate?.(message);
}
