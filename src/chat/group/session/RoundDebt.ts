import type { JobState } from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import {
  closeAttempt,
  noteReplyJob,
  oweReply,
  settleReply,
  takeDueReplies,
  type DueReply,
} from '../../session/replies/dueReplies';

/** An answer that the group owes. It outlasts the app, which may be closed while the AI writes. */
export class RoundDebt {
  private jobState?: JobState;

  constructor(
    private readonly chatId: string,
    private readonly due: DueReply,
  ) {}

  static for(chatId: string, question: LocalMessage): RoundDebt | undefined {
    oweReply(chatId, [question]);
    const due = takeDueReplies(chatId, [question]).at(-1);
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
    if (state !== 'ended') noteReplyJob(this.chatId, this.due.id, jobId);
  };

  settle(): void {
    settleReply(this.chatId, this.due.id);
  }

  /**
   * Nobody has heard the answer. A group looks at what it owes only when the network returns, when it
   * is opened or when the user asks, so that nothing has to rest until then.
   */
  async fail(): Promise<void> {
    const order = this.jobState ?? (this.due.isOrdered ? 'ordered' : undefined);
    const isOffline = !(await isConnected());
    closeAttempt(this.chatId, this.due.id, { order, isOffline });
  }

  /** The round is over, with or without an answer. */
  end(isHandedOver: boolean): void {
    closeAttempt(this.chatId, this.due.id, { isDone: true, isHandedOver });
  }
}
