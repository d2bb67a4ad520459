import type { JobState } from '@/ai';
import type { LocalMessage } from '@/model';
import {
  noteReplyJob,
  oweReply,
  putBackReply,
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

  /** Nobody has heard the answer. If it may be paid for, the next round asks for the same one. */
  fail(): void {
    const mayBePaid = this.jobState ? this.jobState !== 'ended' : this.due.isOrdered;
    if (mayBePaid) this.putBack();
    else this.settle();
  }

  putBack(): void {
    putBackReply(this.due.id);
  }
}
