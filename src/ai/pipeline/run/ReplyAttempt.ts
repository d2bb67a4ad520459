import { AbortedError, getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import type { CompletionJobState } from '../../jobs/completionJob';
import type { ChatReplyManager, StoppableAttempt } from './ChatReplyManager';

/**
 * One attempt to get a reply. The reply can be cancelled at any time, for example because the user
 * clears the chat. So the pipeline checks after each `await` whether the reply was cancelled.
 */
export class ReplyAttempt implements StoppableAttempt {
  readonly id = createId();
  /** The last known state of the model's job. Undefined until the app requests the job. */
  jobState?: CompletionJobState;
  private readonly session = getSessionSignal();
  private isStopped = false;
  private question?: { id: string | undefined; isReactionToEvent: boolean };

  constructor(
    readonly chat: ChatReplyManager,
    private readonly contactId: string,
  ) {}

  /**
   * Sets the id of the user's last message before the reply. The constructor cannot set the id,
   * because the chat must be read first.
   */
  setQuestion(id: string | undefined, isReactionToEvent: boolean): void {
    this.question = { id, isReactionToEvent };
  }

  /** Id of the "question", which is the user's last message before the reply. */
  get questionId(): string | undefined {
    return this.question?.id;
  }

  /**
   * Id of the message whose recall cancels the reply. Undefined if the role reacts to an event,
   * because the event may be the recall itself.
   */
  get triggerId(): string | undefined {
    return this.question?.isReactionToEvent ? undefined : this.question?.id;
  }

  /**
   * Whether the session has ended, for example because another browser tab has taken over the
   * chats. This attempt must then not change the chats.
   */
  get isHandedOver(): boolean {
    return this.session.aborted;
  }

  get isRoleDeleted(): boolean {
    return !getContacts().some(({ id }) => id === this.contactId);
  }

  /** Cancels the reply, for example because the user has cleared the chat. */
  stop(): void {
    this.isStopped = true;
  }

  get isCancelled(): boolean {
    const isUnwanted = this.isStopped || this.chat.isRecalled(this.triggerId);
    return isUnwanted || this.isHandedOver || this.isRoleDeleted;
  }

  throwIfCancelled(): void {
    if (this.isCancelled) throw new AbortedError('The reply is no longer wanted');
  }

  async rejectIfCancelled<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    this.throwIfCancelled();
    return result;
  }
}
