import { AbortedError, getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { hasChatDatabaseLock } from '@/store';
import type { CompletionJobState } from '../../jobs/completionJob';
import type { ChatReplyManager, ReplyAttemptIds } from './ChatReplyManager';

/**
 * One attempt to get a reply. The reply can be cancelled at any time, for example because the user
 * clears the chat. So the pipeline checks after each `await` whether the reply was cancelled.
 */
export class ReplyAttempt implements ReplyAttemptIds {
  readonly id = createId();
  /** Id of the user's message that the reply answers. */
  questionId?: string;
  /**
   * The same id as `questionId`, or undefined if the role reacts to an event. If the user recalls
   * this message, the reply is cancelled.
   */
  triggerId?: string;
  /** The last known state of the model's job. Undefined until the app requests the job. */
  jobState?: CompletionJobState;
  private readonly session = getSessionSignal();
  private readonly hadChatsLockAtStart = hasChatDatabaseLock();

  constructor(
    readonly chat: ChatReplyManager,
    private readonly contactId: string,
  ) {}

  /**
   * Sets the user's message that the reply answers. If the user recalls this message, the reply is
   * cancelled. A reaction to an event must not be cancelled, because the role may be reacting to
   * the recall.
   */
  setQuestion(questionId: string | undefined, isReactionToEvent: boolean): void {
    this.questionId = questionId;
    this.triggerId = isReactionToEvent ? undefined : questionId;
  }

  /**
   * Whether this attempt must no longer change the chats, because the user has signed out or
   * another browser tab has taken over the chats. The reply is then requested again later.
   */
  get isHandedOver(): boolean {
    return this.session.aborted || (this.hadChatsLockAtStart && !hasChatDatabaseLock());
  }

  get isRoleDeleted(): boolean {
    return !getContacts().some(({ id }) => id === this.contactId);
  }

  /**
   * Whether to stop working on this reply. Do not replace this getter by an `AbortSignal`: while
   * another browser tab uses the chats, the value is true, but afterwards it can become false
   * again.
   */
  get isCancelled(): boolean {
    return this.isHandedOver || this.isRoleDeleted || this.chat.isStopped(this);
  }

  throwIfCancelled(): void {
    if (this.isCancelled) throw new AbortedError('The reply is no longer wanted');
  }

  /**
   * Waits for `work` and resolves to its result. Rejects if the reply was cancelled in the
   * meantime.
   */
  async rejectIfCancelled<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    this.throwIfCancelled();
    return result;
  }
}
