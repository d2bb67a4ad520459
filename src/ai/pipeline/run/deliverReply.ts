import type { LocalMessage } from '@/model';
import { persistRoleRecallThoughts } from '@/store/sync';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updateListStateForMessage } from '../delivery/chatListState';
import { storeReplyMessages } from '../delivery/storeReplyMessages';
import { updatePendingMoneyMessages } from '../delivery/updatePendingMoneyMessages';
import type { ReplyContext } from './replyContext';

/**
 * Delivers a reply in three steps:
 * 1. Stores the messages on the device, without showing them. After that, a crash cannot lose the
 *    reply, and the app does not request it again.
 * 2. Calls `applyOtherActions`, for the actions of the reply that are not messages.
 * 3. Shows and uploads the messages.
 *
 * The reply may be cancelled during the first step, for example because the user clears the chat.
 * In this case, deletes the messages and rejects, without the other steps. Red packets are not
 * deleted: these gifts of money belong to the user as soon as the server has issued them.
 */
export async function deliverReply(
  context: ReplyContext,
  messages: LocalMessage[],
  applyOtherActions: () => void = () => undefined,
): Promise<void> {
  if (messages.length > 0) await storeReply(context, messages);
  // Do not use `await` from here on. The reply could be cancelled after only a part of it has taken
  // effect.
  applyOtherActions();
  if (messages.length > 0) showStoredReply(context, messages);
}

/**
 * Stores the messages of a reply without showing them. Rejects if the reply was cancelled in the
 * meantime, and deletes the messages that are no longer wanted.
 */
async function storeReply(context: ReplyContext, messages: LocalMessage[]): Promise<void> {
  const { run, contact } = context;
  persistRoleRecallThoughts(contact.id, messages);
  run.chat.hideUntilDisplayed(run, messages);
  // This never rejects: if the database fails, the offline queue stores the messages later.
  await storeReplyMessages(contact.id, messages);

  if (!run.isCancelled) return;
  // After a sign-out, or if another tab has taken over the chats, keep the stored messages. The app
  // finds them later, so the user does not pay for the same reply again.
  if (!run.isHandedOver) discardCancelledReply(context, messages);
  run.throwIfCancelled();
}

/** Shows and uploads a stored reply, and deletes the earlier replies that it replaces. */
function showStoredReply(context: ReplyContext, messages: LocalMessage[]): void {
  const { run, input, options } = context;
  run.chat.recordReply(run, messages);
  options.onStored?.();
  // Delete the earlier replies first, so that the chat never shows two replies to the same message.
  if (options.replaces) deleteReplacedReplies(context, options.replaces, messages);
  // Do not wait for the upload. The promise never rejects, and failed uploads are repeated later.
  void input.syncMultipleMessages(messages);
  displayReplyMessages(context, messages);
}

/**
 * Shows the stored messages of a reply one after another, with simulated typing delays. After the
 * last message, ends the reply's run (the attempt to get the reply).
 */
export function displayReplyMessages(context: ReplyContext, messages: LocalMessage[]): void {
  const { run, isImmersive } = context;
  const showUnlessCancelled = (message: LocalMessage) => {
    if (!run.isCancelled) showReplyMessage(context, message);
  };
  // The next part of a story is a single message, so show it without a typing delay.
  if (isImmersive) run.chat.displayImmediately(run.id, messages, showUnlessCancelled);
  else run.chat.display(run.id, messages, showUnlessCancelled);
}

/** Shows a message of the role in its chat and in the chat list. */
function showReplyMessage({ run, contact, input }: ReplyContext, message: LocalMessage): void {
  run.chat.showMessage(message);
  updateListStateForMessage(message, contact.id, input.profile.id);
  input.callbacks.handleAutoTranslate?.(message);
}

/**
 * Deletes the stored messages of a cancelled reply. Shows and uploads its red packets (gifts of
 * money) instead, because they belong to the user. If the role was deleted, also deletes the red
 * packets.
 */
function discardCancelledReply(context: ReplyContext, messages: LocalMessage[]): void {
  const { run, contact, input } = context;
  const redPackets = run.isRoleDeleted ? [] : messages.filter(isRedPacket);
  deleteReplyMessages(
    context,
    messages.filter((message) => !redPackets.includes(message)),
  );
  if (redPackets.length === 0) return;
  updatePendingMoneyMessages(contact.id, 'add', redPackets);
  redPackets.forEach((message) => showReplyMessage(context, message));
  void input.syncMultipleMessages(redPackets);
}

/**
 * Deletes the replies that a new reply replaces: `givenReplies`, and other replies to the same
 * message that have arrived since the request. Their red packets (gifts of money) stay in the chat,
 * because they belong to the user.
 */
function deleteReplacedReplies(
  context: ReplyContext,
  givenReplies: LocalMessage[],
  newMessages: LocalMessage[],
): void {
  const { run, input } = context;
  const earlierMessages = [...givenReplies, ...run.chat.takeOtherReplies(run)];
  const replaced = new Map(earlierMessages.map((message) => [message.id, message]));
  // After a crash, the app may fetch a reply that is already stored. Its messages have the same ids
  // as before, so do not delete them.
  newMessages.forEach(({ id }) => replaced.delete(id));

  // Stop the display of the earlier replies first, so that their remaining messages are not shown
  // later.
  run.chat.stopReplaced(run, [...replaced.keys()]);
  deleteReplyMessages(
    context,
    [...replaced.values()].filter((message) => !isRedPacket(message)),
  );
  if (run.questionId) input.callbacks.forgetRepliesTo?.(run.questionId);
}

/** Deletes messages of the role from the chat, the device and the server. */
function deleteReplyMessages({ run, contact }: ReplyContext, messages: LocalMessage[]): void {
  const ids = messages.map(({ id }) => id);
  deleteMessagesFromAllSources(ids, contact.id, run.chat.setMessages, messages);
  updatePendingMoneyMessages(contact.id, 'delete', messages);
}
