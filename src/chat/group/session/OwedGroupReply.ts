import type { AiJobState } from '@/ai';
import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { decideReplyRetry, type ReplyRetryDecision } from '../../session/replies/decideReplyRetry';
import {
  claimOwedReplies,
  endReplyAttempt,
  markReplyAsOrdered,
  recordOwedReply,
  removeOwedReply,
  type OwedReply,
} from '../../session/replies/owedReplies';

/**
 * A reply that a group owes the user, while one attempt to fetch it is in progress. The record of
 * the reply is stored, since the app may be closed before the reply arrives.
 *
 * An attempt begins with `claim` or `fromClaimed`. `onJob` then reports the states of the AI job. If
 * the reply arrives, call `removeRecord`. Each attempt ends with `endAttempt` or `endFailedAttempt`.
 */
export class OwedGroupReply {
  private readonly session = getSessionSignal();
  /** The state of the AI job that writes the reply. Undefined until the job is ordered. */
  private jobState?: AiJobState;

  private constructor(
    private readonly chatId: string,
    private readonly reply: OwedReply,
  ) {}

  /** `reply` must come from `claimRepliesToFetch`, so that no other attempt fetches it. */
  static fromClaimed(chatId: string, reply: OwedReply): OwedGroupReply {
    return new OwedGroupReply(chatId, reply);
  }

  /**
   * Records that a message needs a reply, and reserves this reply for one attempt to fetch it.
   * Returns undefined if another attempt has already reserved it.
   */
  static claim(chatId: string, question: LocalMessage): OwedGroupReply | undefined {
    recordOwedReply(chatId, [question]);
    // Take the newest reply. After a crash, the record can also contain an older reply to the same
    // message, which has arrived.
    const reply = claimOwedReplies(chatId, [question]).at(-1);
    return reply && new OwedGroupReply(chatId, reply);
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

  readonly onJob = (state: AiJobState, jobId?: string): void => {
    this.jobState = state;
    if (state !== 'ended') markReplyAsOrdered(this.chatId, this.reply.id, jobId);
  };

  /**
   * Removes the record. Call this as soon as the reply is stored. The attempt continues until all
   * messages of the reply are shown.
   */
  removeRecord(): void {
    if (!this.session.aborted) removeOwedReply(this.chatId, this.reply.id);
  }

  /**
   * Ends the current attempt to get the reply. `decision` says whether the reply is requested
   * again. Has no effect after `removeRecord`.
   */
  endAttempt(decision: ReplyRetryDecision): void {
    if (!this.session.aborted) endReplyAttempt(this.chatId, this.reply.id, decision);
  }

  /**
   * Ends a failed attempt to get the reply. Does not pass `isChatOpen` to `decideReplyRetry`: in 1:1
   * chats, it prevents automatic retries while the chat shows "Try again". Groups retry only when
   * the chat opens, the network returns, or the user writes a message or presses "Try again".
   */
  async endFailedAttempt(): Promise<void> {
    const isOnline = await isConnected();
    const outcome = { kind: 'failed', jobState: this.jobState } as const;
    const decision = decideReplyRetry(outcome, {
      isOffline: !isOnline,
      wasOrdered: this.reply.isOrdered,
    });
    this.endAttempt(decision);
  }
}
