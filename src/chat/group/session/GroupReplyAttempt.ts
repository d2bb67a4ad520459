import { AbortedError, getChatSignal, throwIfAborted } from '@/core/events';
import { getGroupById } from '@/core/state';
import { hasBrowserTabLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import { findExistingGroup } from '../records/updateGroup';

/**
 * One attempt to get a round of replies from a group, with the conditions under which the attempt
 * must stop.
 */
export class GroupReplyAttempt {
  /** Aborted when the chat is cleared, the group is dismissed, or the session ends. */
  private readonly chatSignal: AbortSignal;
  /**
   * The time at which the chat was last cleared before this attempt. If the group has another time
   * later, the chat was cleared during the attempt.
   */
  private readonly earlierClearTime: number | undefined;

  constructor(
    /** The group's id on this device. */
    readonly groupId: string,
    readonly chat: ChatController,
  ) {
    this.chatSignal = getChatSignal(chat.chatId);
    this.earlierClearTime = getGroupById(groupId)?.clearMessagesTs;
  }

  /**
   * Whether this tab must leave the reply to the next session or to another tab, because the
   * session has ended or the other tab has taken over the chats.
   */
  get isHandedOver(): boolean {
    return this.chat.session.aborted || !hasBrowserTabLock();
  }

  /**
   * Whether the round must stop. Check this after each `await`. An `AbortSignal` cannot replace
   * this value, because the value becomes false again if this browser tab gets access to the chats
   * back.
   */
  get isOver(): boolean {
    return this.chatSignal.aborted || this.isHandedOver || !findExistingGroup(this.groupId);
  }

  /**
   * The time at which the chat was cleared during this attempt. Undefined if the chat was not
   * cleared.
   */
  get clearTime(): number | undefined {
    const clearTime = getGroupById(this.groupId)?.clearMessagesTs;
    return clearTime === this.earlierClearTime ? undefined : clearTime;
  }

  /**
   * Throws if the round is no longer wanted (`isOver`), or if `roundSignal` is aborted. A round on
   * another screen of the same group can abort this signal.
   */
  throwIfOver(roundSignal?: AbortSignal): void {
    if (roundSignal) throwIfAborted(roundSignal);
    if (this.isOver) throw new AbortedError('The group chat has ended');
  }
}
