import { AbortedError, getChatSignal, throwIfAborted } from '@/core/events';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import { findExistingGroup } from '../records/updateGroup';
import type { UserMessageInGroupRequest } from './refusedMessages';

/**
 * Whether an attempt to get a group's reply may continue:
 * - "handedOver": no. Another browser tab or the next session can request the reply instead.
 * - "cancelled": no. The chat was cleared, or the group was deleted.
 */
type GroupReplyAttemptState = 'active' | 'handedOver' | 'cancelled';

/** How an attempt to get a group's reply has ended. */
export type GroupReplyOutcome =
  /** All messages of the members were shown. */
  | { kind: 'completed' }
  /**
   * The attempt was stopped (see `GroupReplyAttemptState`). "cancelled" can also mean that another
   * screen of the group has requested a new reply.
   */
  | { kind: 'handedOver' | 'cancelled' }
  /** `questions` are the user's messages in the request. */
  | { kind: 'failed'; error: unknown; questions: UserMessageInGroupRequest[] };

/** One attempt to get a round of replies from a group. */
export class GroupReplyAttempt {
  private state: GroupReplyAttemptState = 'active';
  /** Aborted when the chat is cleared, the group is deleted, or the session ends. */
  private readonly chatSignal: AbortSignal;

  constructor(
    /** The group's id on this device. The server uses `cid` instead. */
    readonly groupId: string,
    readonly chat: ChatController,
  ) {
    this.chatSignal = getChatSignal(chat.chatId);
  }

  /** Returns the current state. An attempt that was stopped never becomes active again. */
  getState(): GroupReplyAttemptState {
    if (this.state === 'active') this.state = this.determineState();
    return this.state;
  }

  private determineState(): GroupReplyAttemptState {
    // Check this first, because the end of the session also aborts `chatSignal`.
    const isHandedOver = this.chat.session.aborted || !hasChatDatabaseLock();
    if (isHandedOver) return 'handedOver';
    const isCancelled = this.chatSignal.aborted || !findExistingGroup(this.groupId);
    return isCancelled ? 'cancelled' : 'active';
  }

  /**
   * Call this after each `await`. Throws if this attempt must stop, or if `roundSignal` is aborted,
   * for example because another screen of the same group has requested a reply.
   */
  throwIfStopped(roundSignal?: AbortSignal): void {
    if (roundSignal) throwIfAborted(roundSignal);
    if (this.getState() !== 'active') throw new AbortedError('The group chat has ended');
  }
}
