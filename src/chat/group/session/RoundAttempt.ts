import { AbortedError, getChatSignal, throwIfAborted } from '@/core/events';
import { getGroupById } from '@/core/state';
import { hasChatsLock } from '@/store';
import type { OpenChat } from '../../session/OpenChat';
import { findExistingGroup } from '../records/updateGroup';

/**
 * One attempt to get a round of replies from a group, with the conditions under which the attempt
 * must stop.
 */
export class RoundAttempt {
  /** Aborted when the chat is cleared, the group is dismissed, or the session ends. */
  private readonly chatSignal: AbortSignal;
  /** When the chat was last cleared before this attempt. */
  private readonly earlierClearTime: number | undefined;

  constructor(
    /** The group's id on this device. */
    readonly groupId: string,
    readonly chat: OpenChat,
  ) {
    this.chatSignal = getChatSignal(chat.chatId);
    this.earlierClearTime = getGroupById(groupId)?.clearMessagesTs;
  }

  /**
   * Whether the session has ended, or another tab has taken over the chats. The reply is then
   * requested in the next session or by the other tab.
   */
  get isHandedOver(): boolean {
    return this.chat.session.aborted || !hasChatsLock();
  }

  /**
   * Whether the round is no longer wanted. Check this after each `await`. Not an `AbortSignal`, for
   * two reasons: this value becomes false again if the tab gets the chats back, and some dismissals
   * change only the group's record and abort no signal.
   */
  get isOver(): boolean {
    return this.chatSignal.aborted || this.isHandedOver || !findExistingGroup(this.groupId);
  }

  /** When the chat was cleared during this attempt. Undefined if it was not cleared. */
  get clearTime(): number | undefined {
    const clearTime = getGroupById(this.groupId)?.clearMessagesTs;
    return clearTime === this.earlierClearTime ? undefined : clearTime;
  }

  /**
   * Throws if the round must stop: because the round is no longer wanted (`isOver`), or because
   * `roundSignal` is aborted, for example by a round on another screen of the same group.
   */
  throwIfOver(roundSignal?: AbortSignal): void {
    if (roundSignal) throwIfAborted(roundSignal);
    if (this.isOver) throw new AbortedError('The group chat has ended');
  }
}
