import { AbortedError, getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { ownsChats } from '@/store';
import type { ActiveReplyRun, ChatReplies } from './ChatReplies';

/**
 * One attempt to get a reply. The reply can become unwanted at any time, for example because the
 * user clears the chat. The pipeline therefore calls `throwIfUnwanted` or `rejectIfUnwanted` after
 * each `await`.
 */
export class ReplyRun implements ActiveReplyRun {
  readonly id = createId();
  /** The id of the user's message that the reply answers. Set as soon as the chat has been read. */
  questionId?: string;
  /**
   * Id of the user's message that has caused the reply. If the user recalls this message, the reply
   * is cancelled. Undefined if the role reacts to an event instead of a message.
   */
  triggerId?: string;
  private readonly session = getSessionSignal();
  private readonly ownedChatsAtStart = ownsChats();

  constructor(
    readonly chat: ChatReplies,
    private readonly contactId: string,
  ) {}

  /**
   * Whether the user has signed out, or another browser tab has taken over the chats. In both
   * cases, this run must not change the chats any more. The reply is requested again by the other
   * tab, or after the next sign-in.
   */
  get isHandedOver(): boolean {
    return this.session.aborted || (this.ownedChatsAtStart && !ownsChats());
  }

  get isRoleDeleted(): boolean {
    return !getContacts().some(({ id }) => id === this.contactId);
  }

  /**
   * Whether the result of this run must be dropped. `isStopped` is true after the user has recalled
   * the question, requested another reply or cleared the chat. An `AbortSignal` would not work
   * here, since a tab can take the chats back.
   */
  get isUnwanted(): boolean {
    return this.isHandedOver || this.isRoleDeleted || this.chat.isStopped(this);
  }

  throwIfUnwanted(): void {
    if (this.isUnwanted) throw new AbortedError('The reply is no longer wanted');
  }

  /** Resolves to the result of `work`. Rejects if the reply has become unwanted in the meantime. */
  async rejectIfUnwanted<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    this.throwIfUnwanted();
    return result;
  }
}
