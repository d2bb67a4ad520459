import { AbortedError, getChatSignal, throwIfAborted } from '@/core/events';
import { getGroupById } from '@/core/state';
import { hasChatDatabaseLock } from '@/store';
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
   * The value of the group's `clearMessagesTs` when this attempt began. If the value is different
   * later, the user has cleared the chat in the meantime.
   */
  private readonly earlierClearTime: number | undefined;

  constructor(
    /** The group's id on this device. The server uses `cid` instead. */
    readonly groupId: string,
    readonly chat: ChatController,
  ) {
    this.chatSignal = getChatSignal(chat.chatId);
    this.earlierClearTime = getGroupById(groupId)?.clearMessagesTs;
  }

  /**
   * Whether this tab may no longer request the reply, because the user has signed out or uses the
   * chats in another tab. The reply is then requested there, or after the next sign-in.
   */
  get isHandedOver(): boolean {
    return this.chat.session.aborted || !hasChatDatabaseLock();
  }

  /**
   * Whether this attempt must stop. Check this after each `await`. This cannot be an `AbortSignal`,
   * because the value can become false again, when this browser tab takes the chats back from
   * another tab.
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
   * Throws if this attempt must stop, or if `roundSignal` is aborted, for example because another
   * screen of the same group has requested a reply.
   */
  throwIfOver(roundSignal?: AbortSignal): void {
    if (roundSignal) throwIfAborted(roundSignal);
    if (this.isOver) throw new AbortedError('The group chat has ended');
  }
}
