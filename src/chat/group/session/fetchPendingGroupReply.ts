import type { CompletionJobOptions, CompletionJobState } from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import type { ChatController } from '../../session/ChatController';
import { decideReplyRetry, type ReplyRetryDecision } from '../../session/replies/decideReplyRetry';
import {
  isPossiblyPaid,
  markReplyAsRequested,
  recordPendingReply,
  removePendingReply,
  type PendingReply,
} from '../../session/replies/pendingReplies';
import {
  getNewRepliesAndMarkAsFetching,
  recordWhetherReplyNeedsRetry,
} from '../../session/replies/replyAttempts';
import type { GroupReplyOutcome } from './GroupReplyAttempt';

/**
 * Records that a message needs a reply. The caller must pass the result to
 * `fetchPendingGroupReply`. Returns undefined if the reply is already being fetched.
 */
export function claimReplyTo(chatId: string, question: LocalMessage): PendingReply | undefined {
  recordPendingReply(chatId, [question]);
  const records = getNewRepliesAndMarkAsFetching(chatId, [question]);
  // After a crash, the same reply can have several records. Prefer a record that may already be
  // paid for, so that the user does not pay again. The app checks other such records after its next
  // start.
  const claimed = records.find(isPossiblyPaid) ?? records.at(-1);
  const redundant = records.filter((record) => record !== claimed && !isPossiblyPaid(record));
  redundant.forEach(({ id }) => removePendingReply(chatId, id));
  return claimed;
}

/** How to order a reply from the AI so that the user pays only once. */
export interface GroupReplyOrder extends Pick<
  CompletionJobOptions,
  'jobId' | 'idempotencyKey' | 'onJob'
> {
  /** Call this as soon as the reply is stored, so that the app does not request it again. */
  onStored: () => void;
}

/**
 * Requests and shows a pending reply with `requestReply`, and records whether the app must retry
 * later.
 */
export async function fetchPendingGroupReply(
  { chatId, session }: ChatController,
  { id, jobId, isOrdered }: PendingReply,
  requestReply: (order: GroupReplyOrder) => Promise<GroupReplyOutcome>,
): Promise<GroupReplyOutcome> {
  let jobState: CompletionJobState | undefined;
  let decision: ReplyRetryDecision = 'retryByApp';
  try {
    const outcome = await requestReply({
      jobId,
      idempotencyKey: id,
      // Record the job even if the user has signed out meanwhile. At the next sign-in, the app then
      // fetches this reply instead of paying for a new one.
      onJob(state, newJobId) {
        jobState = state;
        if (state !== 'ended') markReplyAsRequested(chatId, id, newJobId);
      },
      onStored: () => removePendingReply(chatId, id),
    });
    decision = await decideGroupReplyRetry(outcome, jobState, isOrdered);
    return outcome;
  } finally {
    // Do not call this after a sign-out, because the next session may already be fetching the same
    // reply.
    if (!session.aborted) recordWhetherReplyNeedsRetry(chatId, id, decision);
  }
}

/**
 * Decides what happens after an attempt to get a reply. `jobState` is the last state of the AI job
 * in this attempt. `wasOrdered` is true if an earlier attempt has already requested the reply.
 */
async function decideGroupReplyRetry(
  outcome: GroupReplyOutcome,
  jobState: CompletionJobState | undefined,
  wasOrdered: boolean | undefined,
): Promise<ReplyRetryDecision> {
  switch (outcome.kind) {
    case 'completed':
    case 'cancelled':
      return 'settled';
    case 'handedOver':
      return 'retryByApp';
    case 'failed': {
      const isOnline = await isConnected();
      // Do not pass `isChatOpen`, which only matters for 1:1 chats. Groups request a failed reply
      // again when the chat opens, the network returns, or the user acts.
      return decideReplyRetry({ kind: 'failed', jobState }, { isOffline: !isOnline, wasOrdered });
    }
  }
}
