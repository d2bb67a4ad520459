import { AbortedError, getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { ownsChats } from '@/store';
import type { ActiveReplyRun, ChatReplies } from './ChatReplies';

/**
 * One attempt to get a reply. The reply may become unwanted at any time, so the pipeline calls
 * `throwIfUnwanted` or `rejectIfUnwanted` after each `await`.
 */
export class ReplyRun implements ActiveReplyRun {
  readonly id = createId();
  /** The id of the user's message that the reply answers. Set as soon as the chat has been read. */
  questionId?: string;
  /**
   * The id of the question if recalling it cancels the reply. Undefined if the role reacts to an
   * event.
   */
  triggerId?: string;
  private readonly session = getSessionSignal();
  private readonly ownedChatsAtStart = ownsChats();

  constructor(
    readonly chat: ChatReplies,
    private readonly contactId: string,
  ) {}

  /**
   * Whether the user has signed out, or another browser tab has taken over the chats. The next
   * owner of the chats requests the reply again, so this run must not change the chats any more.
   */
  get isHandedOver(): boolean {
    return this.session.aborted || (this.ownedChatsAtStart && !ownsChats());
  }

  get isRoleDeleted(): boolean {
    return !getContacts().some(({ id }) => id === this.contactId);
  }

  /**
   * Whether the result of this run must be dropped. `isStopped` covers what the user can do in the
   * chat: recall the question, request another reply, or clear the chat. Not an `AbortSignal`, since
   * a tab can get the chats back.
   */
  get isUnwanted(): boolean {
    return this.isHandedOver || this.isRoleDeleted || this.chat.isStopped(this);
  }

  /** Throws if the reply is unwanted. */
  throwIfUnwanted(): void {
    if (this.isUnwanted) throw new AbortedError('The reply is no longer wanted');
  }

  /** Resolves to the result of the work. Rejects if the reply has become unwanted meanwhile. */
  async rejectIfUnwanted<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    this.throwIfUnwanted();
    return result;
  }
}
