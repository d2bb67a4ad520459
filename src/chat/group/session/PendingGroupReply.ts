import type { CompletionJobState } from '@/ai';
import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { decideReplyRetry, type ReplyRetryDecision } from '../../session/replies/decideReplyRetry';
import {
  getDueRepliesAndMarkAsFetching,
  getNewRepliesAndMarkAsFetching,
  isPossiblyPaid,
  markReplyAsRequested,
  recordPendingReply,
  recordWhetherReplyNeedsRetry,
  removePendingReply,
  type PendingReply,
} from '../../session/replies/pendingReplies';
import type { GroupReplyOutcome } from './GroupReplyAttempt';

/**
 * A group's reply that the user is waiting for. The reply is reserved ("claimed") for one attempt
 * to get it, so that no other code requests the same reply. The claim ends when `runAttempt` has
 * finished.
 */
export class PendingGroupReply {
  private readonly session = getSessionSignal();
  /** The state of the AI job that writes the reply. Undefined until the job is requested. */
  private jobState?: CompletionJobState;

  private constructor(
    private readonly chatId: string,
    private readonly reply: PendingReply,
  ) {}

  /**
   * Records that the user is waiting for a reply to a message, and claims this reply. Returns
   * undefined if the reply is already claimed.
   */
  static claim(chatId: string, question: LocalMessage): PendingGroupReply | undefined {
    recordPendingReply(chatId, [question]);
    const claimed = getNewRepliesAndMarkAsFetching(chatId, [question]);
    const newest = claimed.at(-1);
    // After a crash, the message can have several records, but the members must reply only once, so
    // delete the older records. Keep records of replies that the user may already have paid for.
    // After the next start, the app checks whether these replies have arrived.
    const redundant = claimed.filter((reply) => reply !== newest && !isPossiblyPaid(reply));
    redundant.forEach(({ id }) => removePendingReply(chatId, id));
    return newest && new PendingGroupReply(chatId, newest);
  }

  /**
   * Claims the replies that the app must request now, for example after a restart:
   * - The reply to the newest of the `messages`, which also covers the older messages.
   * - Replies that the user may already have paid for.
   *
   * Skips replies that are already claimed.
   */
  static async claimAllDue(chatId: string, messages: LocalMessage[]): Promise<PendingGroupReply[]> {
    const replies = await getDueRepliesAndMarkAsFetching(chatId, messages);
    return replies.map((reply) => new PendingGroupReply(chatId, reply));
  }

  /** Id of the user's message to which the reply belongs. */
  get messageId(): string {
    return this.reply.messageId;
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

  /**
   * Records the progress of the AI job. Also does so after a sign-out, so that the user does not
   * pay again after the next sign-in.
   */
  recordJob(state: CompletionJobState, jobId?: string): void {
    this.jobState = state;
    if (state !== 'ended') markReplyAsRequested(this.chatId, this.reply.id, jobId);
  }

  /** Call this as soon as the reply is stored, so that the app does not request it again. */
  markAsStored(): void {
    removePendingReply(this.chatId, this.reply.id);
  }

  /**
   * Calls `request`, which makes one attempt to get the reply. Then records whether the app must
   * request the reply again.
   */
  async runAttempt(request: () => Promise<GroupReplyOutcome>): Promise<GroupReplyOutcome> {
    let decision: ReplyRetryDecision = 'retryByApp';
    try {
      const outcome = await request();
      decision = await this.decideRetry(outcome);
      return outcome;
    } finally {
      // After a sign-out, the next session may already be fetching the same reply.
      if (!this.session.aborted) recordWhetherReplyNeedsRetry(this.chatId, this.reply.id, decision);
    }
  }

  private async decideRetry(outcome: GroupReplyOutcome): Promise<ReplyRetryDecision> {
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
        return decideReplyRetry(
          { kind: 'failed', jobState: this.jobState },
          { isOffline: !isOnline, wasOrdered: this.reply.isOrdered },
        );
      }
    }
  }
}
