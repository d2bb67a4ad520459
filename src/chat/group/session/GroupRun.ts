import { AbortedError, getChatSignal } from '@/core/events';
import { ownsChats } from '@/store';
import type { OpenChat } from '../../session/OpenChat';
import { getOpenGroup } from './roundQuestion';

/**
 * One attempt to get a round of replies from a group. Contains the conditions that end the attempt.
 */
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

  /**
   * Whether the session has ended, or another tab has taken over the chats. The reply is then
   * requested in the next session or by the other tab.
   */
  get isHandedOver(): boolean {
    return this.chat.session.aborted || !ownsChats();
  }

  /**
   * Whether the round is no longer wanted. Check this after each `await`. This is not an
   * `AbortSignal`, which cannot be reset, because a tab may get the chats back. Also, some
   * dismissals change only the group's record and abort no signal.
   */
  get isOver(): boolean {
    return this.chatSignal.aborted || this.isHandedOver || !getOpenGroup(this.groupId);
  }

  throwIfOver(): void {
    if (this.isOver) throw new AbortedError('The group chat has ended');
  }
}
