import type { JobState } from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import {
  claimDueReplies,
  oweReply,
  recordReplyJob,
  releaseReply,
  settleReply,
  type DueReply,
} from '../../session/replies/dueReplies';
import { decideRetry } from '../../session/replies/decideRetry';

/** An answer that the group owes. It outlasts the app, which may be closed while the AI writes. */
export class RoundDebt {
  private jobState?: JobState;

  constructor(
    private readonly chatId: string,
    private readonly due: DueReply,
  ) {}

  static for(chatId: string, question: LocalMessage): RoundDebt | undefined {
    oweReply(chatId, [question]);
    const due = claimDueReplies(chatId, [question]).at(-1);
    return due && new RoundDebt(chatId, due);
  }

  /** The job that writes it is paid for, so it is waited for and not repeated. */
  get jobId(): string | undefined {
    return this.due.jobId;
  }

  get idempotencyKey(): string {
    return this.due.id;
  }

  readonly onJob = (state: JobState, jobId?: string): void => {
    this.jobState = state;
    if (state !== 'ended') recordReplyJob(this.chatId, this.due.id, jobId);
  };

  settle(): void {
    settleReply(this.chatId, this.due.id);
  }

  /**
   * Nobody has heard the answer. A group looks at what it owes only when the network returns, when it
   * is opened or when the user asks, so that nothing has to rest until then.
   */
  async fail(): Promise<void> {
    const isOnline = await isConnected();
    const decision = decideRetry(
      { kind: 'failed', jobState: this.jobState },
      { isOffline: !isOnline, wasOrdered: this.due.isOrdered },
    );
    releaseReply(this.chatId, this.due.id, decision);
  }

  /** The round is over, with or without an answer. */
  end(isHandedOver: boolean): void {
    releaseReply(this.chatId, this.due.id, isHandedOver ? 'retryByApp' : 'settled');
  }
}
