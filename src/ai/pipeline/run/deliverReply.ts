import type { LocalMessage } from '@/model';
import { persistRoleRecallThoughts } from '@/store/sync';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updateListStateForMessage } from '../delivery/chatListState';
import { storeReplyMessages } from '../delivery/storeReplyMessages';
import { updateMoneyOfferedByRoleToUser } from '../delivery/updateMoneyOfferedByRoleToUser';
import type { ReplyContext } from './replyContext';

/**
 * Delivers a reply in three steps:
 * 1. Stores the messages without showing them, so that a crash cannot lose the reply.
 * 2. Calls `applyOtherActions`, for the actions of the reply that are not messages.
 * 3. Deletes the earlier replies that the reply replaces, and uploads and shows the messages.
 *
 * If the reply is cancelled during the first step, deletes the messages and rejects. Red packets
 * (gifts of money) stay, because they already belong to the user.
 */
export async function deliverReply(
  context: ReplyContext,
  messages: LocalMessage[],
  applyOtherActions: () => void = () => undefined,
): Promise<void> {
  const { contact, input, options } = context;
  if (messages.length === 0) {
    applyOtherActions();
    return;
  }
  await storeReply(context, messages);

  // Do not use `await` from here on. Otherwise, the reply could be cancelled after only a part of
  // it has taken effect.
  applyOtherActions();
  updateMoneyOfferedByRoleToUser(contact.id, 'add', messages);
  options.onStored?.();
  // Delete the earlier replies first, so that the chat never shows two replies to the same message.
  if (options.replaces) deleteEarlierReplies(context, messages, options.replaces);
  // Do not wait for the upload. The promise never rejects, and failed uploads are repeated later.
  void input.syncMultipleMessages(messages);
  showReply(context, messages);
}

/**
 * Stores the messages of a reply without showing them. Rejects if the reply was cancelled in the
 * meantime.
 */
async function storeReply(context: ReplyContext, messages: LocalMessage[]): Promise<void> {
  const { attempt, contact } = context;
  persistRoleRecallThoughts(contact.id, messages);
  await attempt.chat.storeWithoutShowing(attempt, messages, () =>
    storeReplyMessages(contact.id, messages),
  );
  // If the next session or another browser tab continues this attempt (`isHandedOver`), keep the
  // stored reply, so that the user does not pay for a second reply.
  if (attempt.isCancelled && !attempt.isHandedOver) discardCancelledReply(context, messages);
  attempt.throwIfCancelled();
}

/**
 * Shows the messages of a stored reply one after another, with simulated typing delays. The chat
 * shows the typing indicator until the attempt ends, so the attempt ends only after the last
 * message.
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

function showReplyMessage({ attempt, contact, input }: ReplyContext, message: LocalMessage): void {
  attempt.chat.showMessage(message);
  updateListStateForMessage(message, contact.id, input.profile.id);
  input.callbacks.handleAutoTranslate?.(message);
}

/**
 * Deletes the messages of a cancelled reply, but shows and uploads its red packets (gifts of
 * money), because the money belongs to the user. If the role was deleted, deletes all messages.
 */
function discardCancelledReply(context: ReplyContext, messages: LocalMessage[]): void {
  const { attempt, contact, input } = context;
  const redPackets = attempt.isRoleDeleted ? [] : messages.filter(isRedPacket);
  deleteReplyMessages(
    context,
    messages.filter((message) => !redPackets.includes(message)),
  );
  if (redPackets.length === 0) return;
  updateMoneyOfferedByRoleToUser(contact.id, 'add', redPackets);
  redPackets.forEach((message) => showReplyMessage(context, message));
  void input.syncMultipleMessages(redPackets);
}

/**
 * Deletes the earlier replies to the same message of the user. Keeps their red packets (gifts of
 * money), because they belong to the user.
 */
function deleteEarlierReplies(
  context: ReplyContext,
  newMessages: LocalMessage[],
  knownReplies: LocalMessage[],
): void {
  const { attempt, input } = context;
  const replaced = attempt.chat.stopEarlierReplies(attempt, newMessages, knownReplies);
  deleteReplyMessages(
    context,
    replaced.filter((message) => !isRedPacket(message)),
  );
  if (attempt.questionId) input.callbacks.forgetRepliesTo?.(attempt.questionId);
}

/** Deletes messages of the role from the chat, the device and the server. */
function deleteReplyMessages({ attempt, contact }: ReplyContext, messages: LocalMessage[]): void {
  const ids = messages.map(({ id }) => id);
  deleteMessagesFromAllSources(ids, contact.id, attempt.chat.setMessages, messages);
  // The user can no longer accept money from a deleted message.
  updateMoneyOfferedByRoleToUser(contact.id, 'delete', messages);
}
