import type { LocalMessage } from '@/model';
import { persistRoleRecallThoughts } from '@/store/sync';
import { deleteMessagesFromAllSources } from '../delivery/deleteMessagesFromAllSources';
import { isRedPacket } from '../delivery/isRedPacket';
import { updateListStateForMessage } from '../delivery/listState';
import { storeReply } from '../delivery/storeReply';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import type { ReplyRun } from './ReplyRun';

function withdraw({ chat, contact, isRoleGone }: ReplyRun, messages: LocalMessage[]): void {
  const withdrawn = messages.filter((message) => isRoleGone || !isRedPacket(message));
  const ids = withdrawn.map(({ id }) => id);
  deleteMessagesFromAllSources(ids, contact.id, chat.setMessages, withdrawn);
  updatePendingMessages(contact.id, 'delete', withdrawn);
}

/** Nobody waits for the reply any more, but a red packet that came with it is the user's. */
function keepRedPackets(run: ReplyRun, messages: LocalMessage[]): void {
  withdraw(run, messages);
  const kept = run.isRoleGone ? [] : messages.filter(isRedPacket);
  updatePendingMessages(run.contact.id, 'add', kept);
  kept.forEach((message) => showMessage(run, message));
  void run.input.syncMultipleMessages(kept);
}

/** Ends all earlier answers, also one that has come since the new one was asked for. */
function withdrawReplaced(run: ReplyRun, messages: LocalMessage[]): void {
  const { chat, questionId, input, options } = run;
  if (!options.replaces) return;
  const earlier = [...options.replaces, ...chat.takeOtherAnswers(run)];
  const replaced = new Map(earlier.map((message) => [message.id, message]));
  // The app may have been closed just as this very answer was stored.
  messages.forEach(({ id }) => replaced.delete(id));
  chat.stopReplaced(run, [...replaced.keys()]);
  withdraw(run, [...replaced.values()]);
  if (questionId) input.callbacks.forgetRepliesTo?.(questionId);
}

/** Shows one message of a role, in its chat or else in the chat list. */
function showMessage({ chat, contact, input }: ReplyRun, message: LocalMessage): void {
  chat.append(message);
  updateListStateForMessage(message, contact.id, input.profile.id);
  input.callbacks.handleAutoTranslate?.(message);
}

/** Shows the messages of a run, which are stored and on their way to the server. */
export function displayReply(run: ReplyRun, messages: LocalMessage[]): void {
  const show = (message: LocalMessage) => {
    if (!run.isOver) showMessage(run, message);
  };
  // A story comes as one piece, for which nobody waits any longer.
  if (run.isImmersive) run.chat.displayAtOnce(run.id, messages, show);
  else run.chat.display(run.id, messages, show);
}

/**
 * Stores the messages of a run and shows them one after another; the last one ends the run. No
 * bubble waits for the upload, but all wait for the store: what was seen must not be lost. Whatever
 * else the reply brings about comes after that too, since a stored reply is not told again.
 */
export async function deliverReply(
  run: ReplyRun,
  messages: LocalMessage[],
  takeEffect?: () => void,
): Promise<void> {
  const { contact, input, options } = run;
  if (messages.length === 0) {
    takeEffect?.();
    run.finish();
    return;
  }
  persistRoleRecallThoughts(contact.id, messages);
  run.chat.holdBack(run, messages);
  await storeReply(contact.id, messages);
  if (run.isOver && !run.isOutlived) keepRedPackets(run, messages);
  run.check();
  takeEffect?.();
  run.chat.noteAnswer(run, messages);
  options.onStored?.();
  withdrawReplaced(run, messages);
  void input.syncMultipleMessages(messages);
  displayReply(run, messages);
}
