import { AbortedError, getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import { createId } from '@/platform/ids';
import { ownsChats } from '@/store';
import type { ActiveRun, ChatReplies } from './ChatReplies';

/** One attempt to get a reply, and whether anybody still wants that reply. */
export class ReplyRun implements ActiveRun {
  readonly id = createId();
  /** The user's message that the reply answers. Set once, as soon as the chat has been read. */
  questionId?: string;
  /** The same message, if recalling it cancels the reply. Absent when the role reacts to an event. */
  triggerId?: string;
  private readonly session = getSessionSignal();
  private readonly hadChats = ownsChats();

  constructor(
    readonly chat: ChatReplies,
    private readonly contactId: string,
  ) {}

  /** Whether the session has ended, or another tab has taken over the chats and asks for the reply. */
  get isHandedOver(): boolean {
    return this.session.aborted || (this.hadChats && !ownsChats());
  }

  get isRoleGone(): boolean {
    return !getContacts().some(({ id }) => id === this.contactId);
  }

  /** Whether nobody wants the reply any more. Not a signal, since a tab may get the chats back. */
  get isOver(): boolean {
    return this.isHandedOver || this.isRoleGone || this.chat.isStopped(this);
  }

  /** Throws if nobody wants the reply any more. */
  throwIfOver(): void {
    if (this.isOver) throw new AbortedError('The reply is no longer wanted');
  }

  /** Resolves to the result of the work. Rejects if nobody wants the reply any more by then. */
  async rejectIfOver<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    this.throwIfOver();
    return result;
  }
}
