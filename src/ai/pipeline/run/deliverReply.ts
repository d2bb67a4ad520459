import type { LocalMessage } from '@/model';
import { persistRoleRecallThoughts } from '@/store/sync';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updateListStateForMessage } from '../delivery/listState';
import { storeReply } from '../delivery/storeReply';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import type { ReplyContext } from './replyContext';

/*
 * A reply is stored before any of it is shown or takes effect. A crash loses none of it, and a
 * stored reply is not asked for again.
 */

/** Stores the messages of a reply. Rejects if nobody wants the reply any more. */
export async function saveReply(context: ReplyContext, messages: LocalMessage[]): Promise<void> {
  if (messages.length === 0) return;
  const { run, contact } = context;
  persistRoleRecallThoughts(contact.id, messages);
  run.chat.holdBack(run, messages);
  await storeReply(contact.id, messages);
  if (run.isOver && !run.isHandedOver) keepRedPackets(context, messages);
  run.throwIfOver();
}

/**
 * Delivers a stored reply: deletes the replies that it replaces, starts its upload, and displays its
 * messages. No message waits for the upload.
 */
export function deliverReply(context: ReplyContext, messages: LocalMessage[]): void {
  if (messages.length === 0) return;
  const { run, input, options } = context;
  run.chat.recordAnswer(run, messages);
  options.onStored?.();
  if (options.replaces) withdrawReplaced(context, options.replaces, messages);
  void input.syncMultipleMessages(messages);
  displayMessages(context, messages);
}

/** Displays messages that are stored already. The last one ends the run. */
export function displayMessages(context: ReplyContext, messages: LocalMessage[]): void {
  const { run, isImmersive } = context;
  const show = (message: LocalMessage) => {
    if (!run.isOver) showMessage(context, message);
  };
  // The next part of a story is a single message, which needs no delay.
  if (isImmersive) run.chat.displayAtOnce(run.id, messages, show);
  else run.chat.display(run.id, messages, show);
}

/** Shows one message of a role, in its chat or else in the chat list. */
function showMessage({ run, contact, input }: ReplyContext, message: LocalMessage): void {
  run.chat.append(message);
  updateListStateForMessage(message, contact.id, input.profile.id);
  input.callbacks.handleAutoTranslate?.(message);
}

/** Removes a reply that nobody wants any more, except for its red packets: they are the user's. */
function keepRedPackets(context: ReplyContext, messages: LocalMessage[]): void {
  const { run, contact, input } = context;
  withdraw(context, messages);
  const kept = run.isRoleGone ? [] : messages.filter(isRedPacket);
  updatePendingMessages(contact.id, 'add', kept);
  kept.forEach((message) => showMessage(context, message));
  void input.syncMultipleMessages(kept);
}

/** Removes all earlier replies to the question, also one that came after this one was asked for. */
function withdrawReplaced(
  context: ReplyContext,
  replaces: LocalMessage[],
  messages: LocalMessage[],
): void {
  const { run, input } = context;
  const earlier = [...replaces, ...run.chat.takeOtherAnswers(run)];
  const replaced = new Map(earlier.map((message) => [message.id, message]));
  // After a crash the stored messages of this very reply may be among the earlier ones.
  messages.forEach(({ id }) => replaced.delete(id));
  run.chat.stopReplaced(run, [...replaced.keys()]);
  withdraw(context, [...replaced.values()]);
  if (run.questionId) input.callbacks.forgetRepliesTo?.(run.questionId);
}

function withdraw({ run, contact }: ReplyContext, messages: LocalMessage[]): void {
  const withdrawn = messages.filter((message) => run.isRoleGone || !isRedPacket(message));
  const ids = withdrawn.map(({ id }) => id);
  deleteMessagesFromAllSources(ids, contact.id, run.chat.setMessages, withdrawn);
  updatePendingMessages(contact.id, 'delete', withdrawn);
}
