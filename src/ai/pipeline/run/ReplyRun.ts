import { AbortedError, getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { hasChatsLock } from '@/store';
import type { AiJobState } from '../../jobs/completionJob';
import type { ActiveReplyRun, ChatReplies } from './ChatReplies';

/**
 * One attempt to get a reply. The reply can be cancelled at any time, for example because the user
 * clears the chat. So the pipeline checks after each `await` whether the reply was cancelled.
 */
export class ReplyRun implements ActiveReplyRun {
  readonly id = createId();
  /** Id of the user's message that the reply answers. */
  questionId?: string;
  /** Id of the user's message whose recall cancels the reply. */
  triggerId?: string;
  /** The last known state of the model's job. Undefined until the app requests the job. */
  jobState?: AiJobState;
  private readonly session = getSessionSignal();
  private readonly hadChatsLockAtStart = hasChatsLock();

  constructor(
    readonly chat: ChatReplies,
    private readonly contactId: string,
  ) {}

  /**
   * Sets the user's message that the reply answers. Call this as soon as the chat has been read. If
   * the user recalls the message, the reply is cancelled, unless it is a reaction to an event, such
   * as the recall itself.
   */
  setQuestion(questionId: string | undefined, isReactionToEvent: boolean): void {
    this.questionId = questionId;
    this.triggerId = isReactionToEvent ? undefined : questionId;
  }

  /**
   * Whether the user has signed out, or another browser tab has taken over the chats. If so, this
   * run must not change the chats any more. The other tab requests the reply again, or the app does
   * so after the next sign-in.
   */
  get isHandedOver(): boolean {
    return this.session.aborted || (this.hadChatsLockAtStart && !hasChatsLock());
  }

  get isRoleDeleted(): boolean {
    return !getContacts().some(({ id }) => id === this.contactId);
  }

  /**
   * Whether the result of this run must be dropped. `isStopped` is true after the user has recalled
   * the message, requested another reply or cleared the chat. This cannot be an `AbortSignal`,
   * because a browser tab that has lost the chats to another tab can take them back.
   */
  get isCancelled(): boolean {
    return this.isHandedOver || this.isRoleDeleted || this.chat.isStopped(this);
  }

  throwIfCancelled(): void {
    if (this.isCancelled) throw new AbortedError('The reply is no longer wanted');
  }

  /** Resolves to the result of `work`. Rejects if the reply was cancelled in the meantime. */
  async rejectIfCancelled<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    this.throwIfCancelled();
    return result;
  }
}
