import type { LocalMessage } from '@/model';
import { deleteMessages, persistRoleRecallThoughts } from '@/store/sync';
import { isRedPacket } from '../delivery/isRedPacket';
import { storeReplyMessages } from '../delivery/storeReplyMessages';
import { updateMoneyOfferedByRoleToUser } from '../delivery/updateMoneyOfferedByRoleToUser';
import { deleteReplyExceptRedPackets } from './deleteReplyExceptRedPackets';
import type { ReplyContext } from './replyContext';
import { showReply, showReplyMessage } from './showReply';

/**
 * Stores the messages of a reply before showing and uploading them, so that a crash cannot lose
 * them. Rejects if the reply was cancelled.
 */
export async function deliverReply(
  context: ReplyContext,
  messages: LocalMessage[],
  applyOtherActions: () => void = () => undefined,
): Promise<void> {
  const { attempt, contact } = context;
  persistRoleRecallThoughts(contact.id, messages);
  await attempt.chat.storeWithoutShowing(attempt, messages, () =>
    storeReplyMessages(contact.id, messages),
  );
  // If the next session or another browser tab continues this attempt (`isHandedOver`), keep the
  // stored messages, so that the user does not pay for a second reply.
  if (attempt.isCancelled && !attempt.isHandedOver) discardCancelledReply(context, messages);
  attempt.throwIfCancelled();
  applyStoredReply(context, messages, applyOtherActions);
}

/**
 * Synchronous, because the reply could otherwise be cancelled after only a part of it has taken
 * effect.
 */
function applyStoredReply(
  context: ReplyContext,
  messages: LocalMessage[],
  applyOtherActions: () => void,
): void {
  const { contact, options, syncMultipleMessages } = context;
  applyOtherActions();
  updateMoneyOfferedByRoleToUser(contact.id, 'add', messages);
  options.onStored?.();
  // Delete the earlier replies first, so that the chat never shows two replies to the same message.
  if (options.replaces) deleteEarlierReplies(context, messages, options.replaces);
  // Do not wait for the upload. The promise never rejects, and failed uploads are repeated later.
  void syncMultipleMessages(messages);
  showReply(context, messages);
}

/** Deletes the messages that the new reply replaces. */
function deleteEarlierReplies(
  { attempt, contact, callbacks }: ReplyContext,
  newMessages: LocalMessage[],
  knownReplies: LocalMessage[],
): void {
  const replaced = attempt.chat.stopEarlierReplies(attempt, newMessages, knownReplies);
  deleteReplyExceptRedPackets(contact.id, replaced);
  if (attempt.questionId) callbacks.forgetRepliesTo?.(attempt.questionId);
}

/**
 * Deletes the stored messages of a cancelled reply. Unless the role was deleted, keeps and shows
 * red packets (gifts of money), because they already belong to the user.
 */
function discardCancelledReply(context: ReplyContext, messages: LocalMessage[]): void {
  const { attempt, contact, syncMultipleMessages } = context;
  if (attempt.isRoleDeleted) {
    // The chat was deleted with the role, so it must not contain any new messages.
    void deleteMessages(
      contact.id,
      messages.map(({ id }) => id),
    );
    return;
  }
  deleteReplyExceptRedPackets(contact.id, messages);
  const redPackets = messages.filter(isRedPacket);
  if (redPackets.length === 0) return;
  updateMoneyOfferedByRoleToUser(contact.id, 'add', redPackets);
  redPackets.forEach((message) => showReplyMessage(context, message));
  void syncMultipleMessages(redPackets);
}
