import { isMessageReadyForAi, type CompletionJobOptions } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import type { ReplyRetryDecision } from './decideReplyRetry';
import { isPossiblyPaid, removePendingReply } from './pendingReplies';
import { changePendingReplies, getPendingReplies, type PendingReply } from './pendingReplyStorage';
import { allowReplyRetry, getReplyState, setReplyState } from './replyStates';

/** Returns the pending replies to these messages, except those that the app must not request now. */
export const getDueReplies = (chatId: string, messages: LocalMessage[]): PendingReply[] =>
  getPendingReplies(chatId).filter(
    (reply) =>
      getReplyState(reply.id) === 'due' && messages.some(({ id }) => id === reply.messageId),
  );

/**
 * Chooses which due replies the app requests now: those that may be paid for already, and the reply
 * to the newest message, which also covers older messages. Removes the other due replies, because
 * they would cost extra money.
 */
export function chooseRepliesToRequest(chatId: string, messages: LocalMessage[]): PendingReply[] {
  const readableMessages = messages.filter(isMessageReadyForAi);
  const due = getDueReplies(chatId, messages).filter(
    ({ jobId, messageId }) =>
      // If the server is already writing the reply, the app only has to fetch it, even if the
      // message's image or recording could not be converted to text.
      Boolean(jobId) || readableMessages.some(({ id }) => id === messageId),
  );
  const unpaid = due.filter((reply) => !isPossiblyPaid(reply));
  const newestMessage = messages.findLast(({ id }) =>
    unpaid.some(({ messageId }) => messageId === id),
  );
  // If the app was reloaded twice in a short time, the reply to the newest message may be recorded
  // twice. Use only the last record.
  const newestReply = unpaid.findLast(({ messageId }) => messageId === newestMessage?.id);
  unpaid.forEach((reply) => {
    if (reply !== newestReply) removePendingReply(chatId, reply.id);
  });
  return due.filter((reply) => reply === newestReply || isPossiblyPaid(reply));
}

/** Options for a request to the AI. With these, the user pays only once for all attempts. */
export interface ReplyOrder
  extends
    Pick<CompletionJobOptions, 'jobId'>,
    Required<Pick<CompletionJobOptions, 'idempotencyKey' | 'onJob'>> {
  /** Call this as soon as the reply is stored, so that the app does not request it again. */
  onStored: () => void;
}

/**
 * Makes one attempt to get a pending reply. Until `request` ends, the app does not request the same
 * reply again. If `request` rejects, the app tries again later.
 */
export async function attemptReply<Result extends { decision: ReplyRetryDecision }>(
  { chatId, session }: Pick<ChatController, 'chatId' | 'session'>,
  reply: PendingReply,
  request: (order: ReplyOrder) => Promise<Result>,
): Promise<Result> {
  setReplyState(reply.id, 'fetching');
  let decision: ReplyRetryDecision = 'retryByApp';
  try {
    const result = await request(createReplyOrder(chatId, reply));
    decision = result.decision;
    return result;
  } finally {
    // Skip this after a sign-out. If the user has signed in again, the app may already be fetching
    // the same reply, and would then request it twice.
    if (!session.aborted) endAttempt(chatId, reply.id, decision);
  }
}

const createReplyOrder = (chatId: string, reply: PendingReply): ReplyOrder => ({
  idempotencyKey: reply.id,
  jobId: reply.jobId,
  // Store the job's id even if the user has signed out meanwhile. After the next sign-in, the app
  // then fetches this reply instead of paying for a new one.
  onJob(state, jobId) {
    if (state === 'ended') return;
    const ordered = { ...reply, isOrdered: true, jobId };
    changePendingReplies(chatId, (replies) =>
      replies.map((other) => (other.id === reply.id ? ordered : other)),
    );
  },
  onStored: () => removePendingReply(chatId, reply.id),
});

function endAttempt(chatId: string, replyId: string, decision: ReplyRetryDecision): void {
  switch (decision) {
    case 'settled':
      removePendingReply(chatId, replyId);
      break;
    case 'retryByUser':
      setReplyState(replyId, 'failed');
      break;
    case 'retryByApp':
      setReplyState(replyId, 'due');
      break;
  }
}

/**
 * Allows the app to request the chat's failed replies again. Called when the user leaves the chat.
 */
export const allowReplyRetries = (chatId: string): void =>
  getPendingReplies(chatId).forEach(({ id }) => allowReplyRetry(id));
