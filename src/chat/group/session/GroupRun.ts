import { AbortedError, getChatSignal } from '@/core/events';
import { ownsChats } from '@/store';
import type { OpenChat } from '../../session/OpenChat';
import { getOpenGroup } from './roundQuestion';

/** One attempt to have the members of a group speak, and whether the group still waits for them. */
export class GroupRun {
  /** Aborted when the chat is cleared, the group is dismissed, or the session ends. */
  readonly chatSignal: AbortSignal;

  constructor(
    /** The group's id on this device. */
    readonly groupId: string,
    readonly chat: OpenChat,
  ) {
    this.chatSignal = getChatSignal(chat.chatId);
  }

  /** Whether the session has ended, or another tab has taken over the chats and asks for the reply. */
  get isHandedOver(): boolean {
    return this.chat.session.aborted || !ownsChats();
  }

  /** Not a signal: a tab may get the chats back, and only the group's record shows some dismissals. */
  get isOver(): boolean {
    return this.chatSignal.aborted || this.isHandedOver || !getOpenGroup(this.groupId);
  }

  throwIfOver(): void {
    if (this.isOver) throw new AbortedError('The group chat has ended');
  }
}
