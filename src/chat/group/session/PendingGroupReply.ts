import type { TextGenerationJobState } from '@/ai';
import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { decideReplyRetry, type ReplyRetryDecision } from '../../session/replies/decideReplyRetry';
import {
  claimPendingReplies,
  markReplyAsRequested,
  recordPendingReply,
  removePendingReply,
  updateReplyStateAfterFetch,
  type PendingReply,
} from '../../session/replies/pendingReplies';

/**
 * A reply that a group owes the user, while one attempt to fetch it is in progress. The record of
 * the reply is stored, since the app may be closed before the reply arrives.
 *
 * An attempt begins with `claim` or `fromClaimed`. `onJob` then reports the states of the AI job. If
 * the reply arrives, call `removeRecord`. Each attempt ends with `endAttempt` or `endFailedAttempt`.
 */
export class PendingGroupReply {
  private readonly session = getSessionSignal();
  /** The state of the AI job that writes the reply. Undefined until the job is ordered. */
  private jobState?: TextGenerationJobState;

  private constructor(
    private readonly chatId: string,
    private readonly reply: PendingReply,
  ) {}

  /**
   * Only pass a reply that `claimRepliesToFetch` has returned. Any other reply may already be
   * requested by another attempt.
   */
  static fromClaimed(chatId: string, reply: PendingReply): PendingGroupReply {
    return new PendingGroupReply(chatId, reply);
  }

  /**
   * Records that a message needs a reply, and reserves this reply for the caller. Returns undefined
   * if another attempt is already fetching the reply.
   */
  static claim(chatId: string, question: LocalMessage): PendingGroupReply | undefined {
    recordPendingReply(chatId, [question]);
    // After a crash, the record can contain two replies to this message. The older reply has
    // already arrived, so take the newest.
    const reply = claimPendingReplies(chatId, [question]).at(-1);
    return reply && new PendingGroupReply(chatId, reply);
  }

  /**
   * Id of the job that is already writing the reply. The job is paid for, so wait for it instead of
   * ordering again.
   */
  get jobId(): string | undefined {
    return this.reply.jobId;
  }

  get idempotencyKey(): string {
    return this.reply.id;
  }

  readonly onJob = (state: TextGenerationJobState, jobId?: string): void => {
    this.jobState = state;
    if (state !== 'ended') markReplyAsRequested(this.chatId, this.reply.id, jobId);
  };

  /**
   * Removes the record of the owed reply. Call this as soon as the reply is stored, so that it is
   * not requested again.
   */
  removeRecord(): void {
    if (!this.session.aborted) removePendingReply(this.chatId, this.reply.id);
  }

  /**
   * Ends the current attempt to get the reply. `decision` says whether the reply is requested
   * again. After `removeRecord`, calling this function is harmless.
   */
  endAttempt(decision: ReplyRetryDecision): void {
    if (!this.session.aborted) updateReplyStateAfterFetch(this.chatId, this.reply.id, decision);
  }

  /** Ends a failed attempt to get the reply, and decides whether the reply is requested again. */
  async endFailedAttempt(): Promise<void> {
    const isOnline = await isConnected();
    const outcome = { kind: 'failed', jobState: this.jobState } as const;
    // Leave out `isChatOpen`, which prevents automatic retries in 1:1 chats. Groups only retry when
    // the chat opens, the network returns, or the user acts.
    const decision = decideReplyRetry(outcome, {
      isOffline: !isOnline,
      wasOrdered: this.reply.isOrdered,
    });
    this.endAttempt(decision);
  }
}
