import { AbortedError, getChatSignal, throwIfAborted } from '@/core/events';
import { getGroupById } from '@/core/state';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import { findExistingGroup } from '../records/updateGroup';

/**
 * Whether an attempt to get a group's reply may continue:
 * - "active": yes.
 * - "handedOver": no, because the user has signed out or uses the chats in another browser tab. The
 *   reply is requested there, or after the next sign-in. If this tab takes the chats back before
 *   the next check, the attempt is "active" again.
 * - "chatCleared": no, because the user has cleared the chat or deleted the group.
 */
type GroupReplyAttemptState = 'active' | 'handedOver' | 'chatCleared';

/** How an attempt to get a group's reply has ended. */
export type GroupReplyOutcome =
  /** All messages of the members were shown. */
  | { kind: 'completed' }
  /**
   * The chat was cleared, or the reply was cancelled, for example because another screen of the
   * group has requested a new reply.
   */
  | { kind: 'cancelled' }
  /**
   * The user has signed out, or uses the chats in another browser tab. The reply is requested after
   * the next sign-in, or in that tab.
   */
  | { kind: 'handedOver' }
  /** `questions` are the user's messages in the request. */
  | { kind: 'failed'; error: unknown; questions: UserMessageInGroupRequest[] };

export interface UserMessageInGroupRequest {
  id: string;
  /** Whether a member has written something after this message. */
  hasLaterReply: boolean;
}

/** One attempt to get a round of replies from a group. */
export class GroupReplyAttempt {
  /** Aborted when the chat is cleared, the group is deleted, or the session ends. */
  private readonly chatSignal: AbortSignal;
  /** When the chat was last cleared before this attempt. */
  private readonly earlierClearTime: number | undefined;

  constructor(
    /** The group's id on this device. The server uses `cid` instead. */
    readonly groupId: string,
    readonly chat: ChatController,
  ) {
    this.chatSignal = getChatSignal(chat.chatId);
    this.earlierClearTime = getGroupById(groupId)?.clearMessagesTs;
  }

  getState(): GroupReplyAttemptState {
    const isHandedOver = this.chat.session.aborted || !hasChatDatabaseLock();
    if (isHandedOver) return 'handedOver';
    const isCleared = this.chatSignal.aborted || !findExistingGroup(this.groupId);
    return isCleared ? 'chatCleared' : 'active';
  }

  /**
   * Call this after each `await`. Throws if this attempt must stop, or if `roundSignal` is aborted,
   * for example because another screen of the same group has requested a reply.
   */
  throwIfStopped(roundSignal?: AbortSignal): void {
    if (roundSignal) throwIfAborted(roundSignal);
    if (this.getState() !== 'active') throw new AbortedError('The group chat has ended');
  }

  /**
   * Returns the time at which the chat was cleared during this attempt. Returns undefined if the
   * chat was not cleared, for example because the user has deleted the whole group instead.
   */
  getClearTime(): number | undefined {
    const clearTime = getGroupById(this.groupId)?.clearMessagesTs;
    return clearTime === this.earlierClearTime ? undefined : clearTime;
  }
}
