import { AbortedError, getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';

/** The user's last message before a reply. */
export interface ReplyQuestion {
  /** Undefined if the user has not written anything yet. */
  id: string | undefined;
  /**
   * Whether the reply is cancelled if the user recalls the question. False if the role reacts to an
   * event, because the event may be the recall itself.
   */
  isCancelledByRecall: boolean;
}

/** Why a reply was cancelled. */
type CancelReason =
  /**
   * The user has signed out, or another browser tab has taken over the chats. This session must not
   * change the chats any more.
   */
  | 'sessionEnded'
  | 'roleDeleted'
  /** The user has cleared the chat, recalled the question, or received a newer reply to it. */
  | 'stopped';

/**
 * An attempt to get a reply. The attempt can be cancelled at any time, so the pipeline checks
 * `cancelReason` after each `await`.
 */
export class ReplyAttempt {
  /** Undefined until the chat has been read. */
  question?: ReplyQuestion;
  private readonly session = getSessionSignal();
  private isStopped = false;

  constructor(private readonly contactId: string) {}

  stop(): void {
    this.isStopped = true;
  }

  get cancelReason(): CancelReason | undefined {
    if (this.session.aborted) return 'sessionEnded';
    if (!getContacts().some(({ id }) => id === this.contactId)) return 'roleDeleted';
    return this.isStopped ? 'stopped' : undefined;
  }

  throwIfCancelled(): void {
    if (this.cancelReason) throw new AbortedError(`The reply was cancelled: ${this.cancelReason}`);
  }

  async rejectIfCancelled<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    this.throwIfCancelled();
    return result;
  }
}
