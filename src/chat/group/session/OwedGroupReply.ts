import type { JobState } from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { decideRetry, type RetryDecision } from '../../session/replies/decideRetry';
import {
  claimDueReplies,
  oweReply,
  recordReplyJob,
  releaseReply,
  settleReply,
  type DueReply,
} from '../../session/replies/dueReplies';

/** A reply that the group owes the user. It is stored, since the app may be closed before it comes. */
export class OwedGroupReply {
  /** How far the model's job has come in this attempt. */
  private jobState?: JobState;

  constructor(
    private readonly chatId: string,
    private readonly reply: DueReply,
  ) {}

  /** Records that a message needs a reply. Returns nothing if that reply is being fetched already. */
  static claim(chatId: string, question: LocalMessage): OwedGroupReply | undefined {
    oweReply(chatId, [question]);
    const reply = claimDueReplies(chatId, [question]).at(-1);
    return reply && new OwedGroupReply(chatId, reply);
  }

  /** The job that already writes the reply. It is paid for, so it is waited for, not repeated. */
  get jobId(): string | undefined {
    return this.reply.jobId;
  }

  get idempotencyKey(): string {
    return this.reply.id;
  }

  readonly onJob = (state: JobState, jobId?: string): void => {
    this.jobState = state;
    if (state !== 'ended') recordReplyJob(this.chatId, this.reply.id, jobId);
  };

  /** Call it as soon as the reply is stored. From then on it is not asked for again. */
  settle(): void {
    settleReply(this.chatId, this.reply.id);
  }

  /** Ends an attempt without a reply. */
  release(decision: RetryDecision): void {
    releaseReply(this.chatId, this.reply.id, decision);
  }

  /**
   * Ends an attempt that has failed. The decision ignores whether the chat is open: a group asks for
   * owed replies only when it is opened, when the network returns or when the user tries again.
   */
  async releaseAfterFailure(): Promise<void> {
    const isOnline = await isConnected();
    const outcome = { kind: 'failed', jobState: this.jobState } as const;
    this.release(decideRetry(outcome, { isOffline: !isOnline, wasOrdered: this.reply.isOrdered }));
  }
}
