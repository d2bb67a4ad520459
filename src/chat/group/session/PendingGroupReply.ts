import type { CompletionJobState } from '@/ai';
import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { decideReplyRetry, type ReplyRetryDecision } from '../../session/replies/decideReplyRetry';
import {
  getNewRepliesAndMarkAsFetching,
  markReplyAsRequested,
  recordPendingReply,
  recordWhetherReplyNeedsRetry,
  removePendingReply,
  type PendingReply,
} from '../../session/replies/pendingReplies';

/**
 * A group's reply that the user is waiting for, claimed for one attempt to fetch it. The attempt
 * begins with `claim` or `fromClaimed`, and must end with `endAttempt` or `endFailedAttempt`.
 * Otherwise, the app could not request the reply again.
 */
export class PendingGroupReply {
  private readonly session = getSessionSignal();
  /** The state of the AI job that writes the reply. Undefined until the job is ordered. */
  private jobState?: CompletionJobState;

  private constructor(
    private readonly chatId: string,
    private readonly reply: PendingReply,
  ) {}

  /**
   * `reply` must come from `getDueRepliesAndMarkAsFetching`, which claims the reply for the caller. Otherwise,
   * two attempts could fetch the same reply.
   */
  static fromClaimed(chatId: string, reply: PendingReply): PendingGroupReply {
    return new PendingGroupReply(chatId, reply);
  }

  /**
   * Records that the user is waiting for a reply to a message, and claims this reply for the
   * caller. Returns undefined if the reply is already being fetched.
   */
  static claim(chatId: string, question: LocalMessage): PendingGroupReply | undefined {
    recordPendingReply(chatId, [question]);
    // After a crash, the record of an older reply to this message may still exist, although that
    // reply has arrived. So use the newest record.
    const reply = getNewRepliesAndMarkAsFetching(chatId, [question]).at(-1);
    return reply && new PendingGroupReply(chatId, reply);
  }

  /**
   * The id of the server's job that is already writing the reply. The user has paid for this job,
   * so wait for its result instead of starting another job.
   */
  get jobId(): string | undefined {
    return this.reply.jobId;
  }

  get idempotencyKey(): string {
    return this.reply.id;
  }

  readonly onJob = (state: CompletionJobState, jobId?: string): void => {
    this.jobState = state;
    if (state !== 'ended') markReplyAsRequested(this.chatId, this.reply.id, jobId);
  };

  /**
   * Removes the record of the pending reply. Call this as soon as the reply is stored, so that it
   * is not requested again.
   */
  removeRecord(): void {
    if (!this.session.aborted) removePendingReply(this.chatId, this.reply.id);
  }

  /**
   * Records that the current attempt to get the reply has ended, and whether the app may try again.
   * Has no effect after `removeRecord`.
   */
  endAttempt(decision: ReplyRetryDecision): void {
    if (!this.session.aborted) recordWhetherReplyNeedsRetry(this.chatId, this.reply.id, decision);
  }

  /** Ends a failed attempt to get the reply, and decides whether the reply is requested again. */
  async endFailedAttempt(): Promise<void> {
    const isOnline = await isConnected();
    const outcome = { kind: 'failed', jobState: this.jobState } as const;
    // Do not pass `isChatOpen`, which only matters for 1:1 chats. Groups request a failed reply
    // again when the chat opens, the network returns, or the user acts.
    const decision = decideReplyRetry(outcome, {
      isOffline: !isOnline,
      wasOrdered: this.reply.isOrdered,
    });
    this.endAttempt(decision);
  }
}
