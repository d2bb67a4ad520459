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
  /** The group's id on this device. The server uses `cid` instead. */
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
 * Requests the replies of a group's members for one screen:
 * 1. `prepareAnswer` stores that a message needs a reply, so that a restart does not lose it.
 * 2. `answer` lets the AI write the reply. After a restart, `resume` does this.
 * 3. When the reply is stored or no longer wanted, the record of step 1 is removed.
 *
 * After a failure, `decideReplyRetry` decides whether the reply is requested again. The methods
 * never reject.
 */
export class GroupReplyRequester {
  /**
   * Ids of the user's messages to which the members have replied. If moderation refuses a later
   * request that also contains such messages, the app must not delete them.
   */
  private readonly answeredIds = new Set<string>();
  /**
   * Replies that `answer` will request, by the id of the user's message. They are reserved, so that
   * `resume` does not request them, too.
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
   * Records that the members must reply to a message. Call this as soon as the message exists, so
   * that the reply is still requested if the app restarts.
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
    // The record that this message needs a reply. With the record, the app can repeat the request
    // after a restart. Undefined if another request is already fetching this reply.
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

  /**
   * Lets the members write a reply, and then refetches the user's balance, because replies cost
   * money.
   */
  private async requestReply(owedReply?: PendingGroupReply): Promise<void> {
    await this.runRoundAndUpdateRecord('reply', owedReply);
    if (!this.input.chat.session.aborted) this.input.refetchBalance();
  }

  /**
   * Lets the members write one round of messages. Then updates `owedReply`, the stored record of a
   * reply that the user is waiting for. Shows failures to the user.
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
