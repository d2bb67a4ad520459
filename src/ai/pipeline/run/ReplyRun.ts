import { AbortedError, getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { ownsChats } from '@/store';
import type { ActiveRun, ChatReplies } from './ChatReplies';

/**
 * One attempt to get a reply, and whether that reply is still wanted. After each wait, the pipeline
 * calls `throwIfUnwanted` or `rejectIfUnwanted`, so that an unwanted reply changes nothing more.
 */
export class ReplyRun implements ActiveRun {
  readonly id = createId();
  /** The user's message that the reply answers. Set once, as soon as the chat has been read. */
  questionId?: string;
  /**
   * The same message, if recalling it cancels the reply. Absent when the role reacts to an event.
   */
  triggerId?: string;
  private readonly session = getSessionSignal();
  private readonly ownedChatsAtStart = ownsChats();

  constructor(
    readonly chat: ChatReplies,
    private readonly contactId: string,
  ) {}

  /**
   * Whether the user has signed out, or another tab has taken over the chats. The next owner of the
   * chats asks for the reply again, so this run must leave them as they are.
   */
  get isHandedOver(): boolean {
    return this.session.aborted || (this.ownedChatsAtStart && !ownsChats());
  }

  get isRoleDeleted(): boolean {
    return !getContacts().some(({ id }) => id === this.contactId);
  }

  /**
   * Whether the reply is unwanted. Besides the reasons above, the user may have recalled the
   * question, asked for another reply, or cleared the chat. Not an `AbortSignal`, since a tab may
   * get the chats back.
   */
  get isUnwanted(): boolean {
    return this.isHandedOver || this.isRoleDeleted || this.chat.isStopped(this);
  }

  /** Throws if the reply is unwanted. */
  throwIfUnwanted(): void {
    if (this.isUnwanted) throw new AbortedError('The reply is no longer wanted');
  }

  /** Resolves to the result of the work. Rejects if the reply is unwanted by then. */
  async rejectIfUnwanted<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    this.throwIfUnwanted();
    return result;
  }
}
