import type { LocalMessage } from '@/model';
import { hasChatDatabaseLock } from '@/store';
import {
  isPossiblyPaid,
  loadPendingReplies,
  recordPendingReply,
  removePendingReply,
} from '../../session/replies/pendingReplies';
import { chooseRepliesToRequest, getDueReplies } from '../../session/replies/replyAttempts';
import { findExistingGroup, updateGroup } from '../records/updateGroup';
import { fetchGroupReply } from './fetchGroupReply';
import { getGroupMessageText } from './getGroupMessageText';
import { GREETING_TRIGGER_MESSAGE } from './greetingPrompt';
import type { GroupReplyContext } from './types';

/**
 * Requests all replies that the user is still waiting for, for example after a restart of the app.
 * In a new group, also requests a greeting from the members. Never rejects.
 */
export async function requestPendingReplies(context: GroupReplyContext): Promise<void> {
  const { groupId, chat, showError } = context;
  await loadPendingReplies(chat.chatId);
  if (!hasChatDatabaseLock() || !chat.isOnScreen()) return;

  if (findExistingGroup(groupId)?.kickoffPending) {
    recordPendingReply(chat.chatId, [GREETING_TRIGGER_MESSAGE]);
    updateGroup(groupId, { kickoffPending: undefined });
  }
  const messages = [GREETING_TRIGGER_MESSAGE, ...chat.getView().messages];
  const pendingReplies = chooseRepliesToRequest(chat.chatId, messages);
  if (pendingReplies.length > 0) showError(null);
  await Promise.all(pendingReplies.map((reply) => fetchGroupReply(context, reply)));
}

/**
 * Requests a reply to a new message. Skips images and recordings that were not converted to text,
 * because the members can only read text. Never rejects.
 */
export async function requestReplyTo(
  context: GroupReplyContext,
  question: LocalMessage,
): Promise<void> {
  if (getGroupMessageText(question.content)) await requestReplyOnce(context, question);
}

/**
 * Requests a reply to the user's last message, or the members' greeting if the user has not written
 * anything. Called when the user presses "Try again". Never rejects.
 */
export async function retryLastReply(context: GroupReplyContext): Promise<void> {
  const { chat } = context;
  const { messages } = chat.getView();
  // Skip system messages, for example about members who have joined.
  const isLastAnswered = messages.findLast(({ role }) => role !== 'system')?.role === 'assistant';
  const dueReplies = getDueReplies(chat.chatId, [GREETING_TRIGGER_MESSAGE, ...messages]);
  if (isLastAnswered && dueReplies.some(isPossiblyPaid)) {
    // The greeting or the reply to an older message has failed, but may be paid for. Only fetch that
    // reply, or the user would also pay for a second reply to the last message.
    await requestPendingReplies(context);
    return;
  }
  const lastMessage = messages.findLast(({ role }) => role === 'user');
  await requestReplyOnce(context, lastMessage ?? GREETING_TRIGGER_MESSAGE);
}

/**
 * Requests a reply, unless it is already being fetched. Records the pending reply immediately, so
 * that a crash does not lose it.
 */
async function requestReplyOnce(context: GroupReplyContext, question: LocalMessage): Promise<void> {
  const { chatId } = context.chat;
  recordPendingReply(chatId, [question]);
  const records = getDueReplies(chatId, [question]);
  // After a crash, the same reply can have several records. Prefer a record that may already be
  // paid for, so that the user does not pay again.
  const reply = records.find(isPossiblyPaid) ?? records.at(-1);
  const redundant = records.filter((record) => record !== reply && !isPossiblyPaid(record));
  redundant.forEach(({ id }) => removePendingReply(chatId, id));
  if (reply) await fetchGroupReply(context, reply);
}
