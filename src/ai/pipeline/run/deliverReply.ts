import type { LocalMessage } from '@/model';
import { deleteMessages } from '@/store/sync';
import { isRedPacket } from '../delivery/isRedPacket';
import { storeReplyMessages } from '../delivery/storeReplyMessages';
import { updateMoneyOfferedByRoleToUser } from '../delivery/updateMoneyOfferedByRoleToUser';
import { deleteReplyExceptRedPackets } from './deleteReplyExceptRedPackets';
import type { ReplyContext } from './replyContext';
import { showRedPackets, showReply } from './showReply';

/**
 * Stores the messages of a reply, and then shows and uploads them. If the reply was cancelled,
 * delivers only its red packets (gifts of money), which already belong to the user, and rejects.
 */
export async function deliverReply(context: ReplyContext, messages: LocalMessage[]): Promise<void> {
  const { attempt, chat, contact } = context;
  // Store the messages first, so that a crash cannot lose them.
  chat.hide(attempt, messages);
  await storeReplyMessages(contact.id, messages);
  // Use no `await` below. Otherwise, the reply could be cancelled after a part of it has taken
  // effect.
  switch (attempt.cancelReason) {
    case undefined:
      applyStoredReply(context, messages);
      return;
    case 'sessionEnded':
      // Keep the stored messages for the next session or the other browser tab, so that the user
      // does not pay for a second reply.
      break;
    case 'roleDeleted':
      // The chat was deleted with the role, so it must not contain any new messages.
      void deleteMessages(
        contact.id,
        messages.map(({ id }) => id),
      );
      break;
    case 'stopped':
      deleteReplyExceptRedPackets(contact.id, messages, chat.screens);
      showRedPackets(context, messages.filter(isRedPacket));
      break;
  }
  attempt.throwIfCancelled();
}

function applyStoredReply(context: ReplyContext, messages: LocalMessage[]): void {
  const { attempt, callbacks, chat, contact, options, question, syncMultipleMessages } = context;
  updateMoneyOfferedByRoleToUser(contact.id, 'add', messages);
  options.onStored?.();
  // Delete the earlier replies first, so that the chat never shows two replies to the same message.
  if (options.replaces) {
    chat.replaceEarlierReplies(attempt, messages, options.replaces);
    if (question.id) callbacks.forgetRepliesTo?.(question.id);
  }
  // Do not wait for the upload. The promise never rejects, and failed uploads are repeated later.
  void syncMultipleMessages(messages);
  showReply(context);
}
