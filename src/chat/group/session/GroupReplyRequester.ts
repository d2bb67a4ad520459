import type { LocalMessage } from '@/model';
import { hasBrowserTabLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import {
  claimRepliesToFetch,
  loadPendingReplies,
  recordPendingReply,
} from '../../session/replies/pendingReplies';
import { findExistingGroup, updateGroup } from '../records/updateGroup';
import type { GroupReplyRequest, GroupReplyResult } from '../rounds/types';
import { GREETING_TRIGGER_MESSAGE } from './greetingPrompt';
import { handleGroupReplyFailure } from './handleGroupReplyFailure';
import { PendingGroupReply } from './PendingGroupReply';
import {
  requestAndShowGroupReply,
  type GroupReplyOutcome,
  type GroupReplyPurpose,
} from './requestAndShowGroupReply';
import { GroupReplyAttempt } from './GroupReplyAttempt';

interface GroupReplyRequesterInput {
  /** The group's id on this device. */
  groupId: string;
  chat: ChatController;
  runRound: (request: GroupReplyRequest) => Promise<GroupReplyResult>;
  /** Shows why a round has failed. Null hides the error. */
  showError: (message: string | null) => void;
  /** Called when a message suggests that the user may harm themselves. */
  onCrisis: () => void;
  /**
   * Refetches the user's balance. Called after each attempt to get a reply, because the user may
   * have been charged.
   */
  refetchBalance: () => unknown;
}

type FailedGroupReply = Extract<GroupReplyOutcome, { kind: 'failed' }>;

/**
 * Requests the replies of a group's members for one screen. A reply goes through these steps:
 * 1. `prepareAnswer` records that the members owe a reply to a message. The record survives a
 *    restart of the app.
 * 2. `answer` runs a round, in which the AI writes the reply. After a restart, `resume` does this.
 * 3. If the reply is stored or no longer wanted, its record is removed. Otherwise, the reply is
 *    requested again later.
 *
 * The methods never reject, since all functions that they await handle their own errors.
 */
export class GroupReplyRequester {
  /**
   * Ids of the user's messages to which the members have replied. Rounds overlap, so a round that
   * moderation refuses can include messages that an earlier round has answered. The app deletes
   * only the unanswered messages.
   */
  private readonly answeredIds = new Set<string>();
  /**
   * Replies that `prepareAnswer` has reserved for `answer`, by the id of the user's message.
   * `resume` skips these replies, so that none is requested twice.
   */
  private readonly preparedReplies = new Map<string, PendingGroupReply>();

  constructor(private readonly input: GroupReplyRequesterInput) {}

  /**
   * Requests the replies that the user is still waiting for, for example after a restart of the
   * app. In a new group, also requests a greeting from the members.
   */
  async resume(): Promise<void> {
    const { groupId, chat, showError } = this.input;
    if (findExistingGroup(groupId)?.kickoffPending) {
      recordPendingReply(chat.chatId, [GREETING_TRIGGER_MESSAGE]);
      updateGroup(groupId, { kickoffPending: undefined });
    }
    await loadPendingReplies();
    if (!hasBrowserTabLock() || !chat.isOnScreen()) return;

    const questions = [GREETING_TRIGGER_MESSAGE, ...chat.getView().messages];
    const dueReplies = await claimRepliesToFetch(chat.chatId, questions);
    for (const dueReply of dueReplies) {
      showError(null);
      const owedReply = PendingGroupReply.fromClaimed(chat.chatId, dueReply);
      if (dueReply.messageId === GREETING_TRIGGER_MESSAGE.id) {
        void this.runRoundAndUpdateRecord('greeting', owedReply);
      } else {
        void this.requestReply(owedReply);
      }
    }
  }

  /**
   * Records that the members owe a reply to a message. Call this as soon as the message exists,
   * since the app may be closed before `answer` is called.
   */
  prepareAnswer(question: LocalMessage): void {
    const { id } = question;
    if (this.preparedReplies.has(id)) return;
    const owedReply = PendingGroupReply.claim(this.input.chat.chatId, question);
    if (owedReply) this.preparedReplies.set(id, owedReply);
  }

  /** Makes the members of the group reply to a message of the user. */
  async answer(question: LocalMessage): Promise<void> {
    this.prepareAnswer(question);
    // The record with which the app repeats the request after a restart. Undefined if another round
    // already uses the record to fetch this reply.
    const owedReply = this.preparedReplies.get(question.id);
    this.preparedReplies.delete(question.id);
    await this.requestReply(owedReply);
  }

  /**
   * Requests the members' reply to the user's last message. If the user has not written anything,
   * the members continue the conversation among themselves.
   */
  async answerLastMessage(): Promise<void> {
    const { messages } = this.input.chat.latest.getView();
    const question = messages.findLast(({ role }) => role === 'user');
    if (question) await this.answer(question);
    else await this.requestReply();
  }

  /** Runs a round in which the members reply to the user, and refetches the balance. */
  private async requestReply(owedReply?: PendingGroupReply): Promise<void> {
    await this.runRoundAndUpdateRecord('reply', owedReply);
    if (!this.input.chat.session.aborted) this.input.refetchBalance();
  }

  /**
   * Lets the members write one round of messages, and then updates the record of the owed reply.
   * Shows failures to the user.
   */
  private async runRoundAndUpdateRecord(
    purpose: GroupReplyPurpose,
    owedReply?: PendingGroupReply,
  ): Promise<void> {
    const { groupId, chat, runRound } = this.input;
    const attempt = new GroupReplyAttempt(groupId, chat);
    const outcome = await requestAndShowGroupReply({
      attempt,
      runRound,
      purpose,
      owedReply,
      onReplied: (messageIds) => messageIds.forEach((id) => this.answeredIds.add(id)),
    });
    if (outcome.kind === 'failed') {
      await owedReply?.endFailedAttempt();
      if (!attempt.isOver) await this.handleFailure(outcome);
    } else {
      owedReply?.endAttempt(attempt.isHandedOver ? 'retryByApp' : 'settled');
    }
  }

  private async handleFailure({ error, askedIds }: FailedGroupReply): Promise<void> {
    const { groupId, chat, showError, onCrisis } = this.input;
    const unansweredIds = askedIds.filter((id) => !this.answeredIds.has(id));
    await handleGroupReplyFailure({ groupId, chat, error, unansweredIds, showError, onCrisis });
  }
}
