import type { LocalMessage } from '@/model';
import { persistRoleRecallThoughts } from '@/store/sync';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updateListStateForMessage } from '../delivery/listState';
import { storeReply } from '../delivery/storeReply';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import type { ReplyContext } from './replyContext';

/*
 * A reply is stored before any of it is shown or takes effect. So a crash loses nothing, and the
 * app does not ask for a stored reply again.
 */

/**
 * Stores the messages of a reply. Rejects if the reply is unwanted by then:
 * - After a sign-out or in another tab, the stored messages stay. The next owner of the chats finds
 *   them by their ids, instead of asking for the reply again.
 * - Otherwise the messages are deleted, except for red packets.
 */
export async function saveReply(context: ReplyContext, messages: LocalMessage[]): Promise<void> {
  if (messages.length === 0) return;
  const { run, contact } = context;
  persistRoleRecallThoughts(contact.id, messages);
  run.chat.hideUntilDisplayed(run, messages);
  await storeReply(contact.id, messages);
  if (run.isUnwanted && !run.isHandedOver) keepOnlyRedPackets(context, messages);
  run.throwIfUnwanted();
}

/**
 * Delivers a stored reply: deletes the replies that it replaces, starts its upload, and displays
 * its messages. No message waits for the upload.
 */
export function deliverReply(context: ReplyContext, messages: LocalMessage[]): void {
  if (messages.length === 0) return;
  const { run, input, options } = context;
  run.chat.recordReply(run, messages);
  options.onStored?.();
  if (options.replaces) deleteReplaced(context, options.replaces, messages);
  void input.syncMultipleMessages(messages);
  displayMessages(context, messages);
}

/** Displays messages that are stored already. The last one ends the run. */
export function displayMessages(context: ReplyContext, messages: LocalMessage[]): void {
  const { run, isImmersive } = context;
  const show = (message: LocalMessage) => {
    if (!run.isUnwanted) showMessage(context, message);
  };
  // The next part of a story is a single message, which needs no delay.
  if (isImmersive) run.chat.displayImmediately(run.id, messages, show);
  else run.chat.display(run.id, messages, show);
}

/** Shows one message of a role in its chat, and updates the chat list. */
function showMessage({ run, contact, input }: ReplyContext, message: LocalMessage): void {
  run.chat.showMessage(message);
  updateListStateForMessage(message, contact.id, input.profile.id);
  input.callbacks.handleAutoTranslate?.(message);
}

/** Deletes an unwanted reply, except for its red packets, which belong to the user already. */
function keepOnlyRedPackets(context: ReplyContext, messages: LocalMessage[]): void {
  const { run, contact, input } = context;
  deleteFromChat(context, messages);
  const kept = run.isRoleDeleted ? [] : messages.filter(isRedPacket);
  updatePendingMessages(contact.id, 'add', kept);
  kept.forEach((message) => showMessage(context, message));
  void input.syncMultipleMessages(kept);
}

/**
 * Deletes all earlier replies to the question, including any that arrived after this one was
 * requested.
 */
function deleteReplaced(
  context: ReplyContext,
  replaces: LocalMessage[],
  messages: LocalMessage[],
): void {
  const { run, input } = context;
  const earlier = [...replaces, ...run.chat.takeOtherReplies(run)];
  const replaced = new Map(earlier.map((message) => [message.id, message]));
  // After a crash, the same reply is fetched again. Its messages may already be stored, and must
  // stay.
  messages.forEach(({ id }) => replaced.delete(id));
  run.chat.stopReplaced(run, [...replaced.keys()]);
  deleteFromChat(context, [...replaced.values()]);
  if (run.questionId) input.callbacks.forgetRepliesTo?.(run.questionId);
}

function deleteFromChat({ run, contact }: ReplyContext, messages: LocalMessage[]): void {
  const deleted = messages.filter((message) => run.isRoleDeleted || !isRedPacket(message));
  const ids = deleted.map(({ id }) => id);
  deleteMessagesFromAllSources(ids, contact.id, run.chat.setMessages, deleted);
  updatePendingMessages(contact.id, 'delete', deleted);
}
