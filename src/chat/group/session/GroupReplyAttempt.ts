import type { CompletionJobState } from '@/ai';
import { AbortedError, getChatSignal } from '@/core/events';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import { findExistingGroup } from '../records/updateGroup';
import type { UserMessageInGroupRequest } from './refusedMessages';

/** An attempt to get a reply from the members of a group. */
export class GroupReplyAttempt {
  /** Aborted when the chat is cleared, the group is deleted, or the session ends. */
  private readonly chatSignal: AbortSignal;

  constructor(
    /** The group's id on this device. The server uses `cid` instead. */
    readonly groupId: string,
    readonly chat: ChatController,
  ) {
    this.chatSignal = getChatSignal(chat.chatId);
  }

  /**
   * Returns why the attempt must stop, or undefined if it may continue:
   * - "handedOver": another browser tab or the next session can request the reply instead.
   * - "cancelled": the chat was cleared, or the group was deleted.
   */
  getStopReason(): 'handedOver' | 'cancelled' | undefined {
    // Check this first, because the end of the session also aborts `chatSignal`.
    if (this.chat.session.aborted || !hasChatDatabaseLock()) return 'handedOver';
    if (this.chatSignal.aborted || !findExistingGroup(this.groupId)) return 'cancelled';
    return undefined;
  }

  /** Call this after each `await`. */
  throwIfStopped(): void {
    if (this.getStopReason()) throw new AbortedError('The group chat has ended');
  }
}

/** How an attempt to get a reply has ended. */
export type GroupReplyOutcome =
  /** The user can see all messages of the reply. */
  | { kind: 'completed' }
  /** The attempt had to stop. See `getStopReason`. */
  | { kind: 'handedOver' | 'cancelled' }
  /** Another screen of the group has requested a newer reply. */
  | { kind: 'superseded' }
  | {
      kind: 'failed';
      error: unknown;
      /** The last state of the AI job. Undefined if the reply was not ordered. */
      jobState: CompletionJobState | undefined;
      userMessages: UserMessageInGroupRequest[];
    };
