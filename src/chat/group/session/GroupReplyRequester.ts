import type { LocalMessage } from '@/model';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import {
  getDueRepliesAndMarkAsFetching,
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
 * Requests the replies of a group's members for one screen. The methods never reject.
 *
 * The device stores a record of each reply that the user is waiting for (a "pending reply"), so
 * that a restart does not lose the reply:
 * 1. `claimReplyTo` adds the record, and claims the reply for one attempt. Nobody else requests a
 *    claimed reply.
 * 2. `requestReplyTo` makes the attempt: it lets the AI write the reply.
 * 3. When the reply is stored or no longer wanted, the record is removed. Otherwise, the record
 *    stays, and is no longer claimed.
 *
 * `resume` claims and requests the replies whose records are left, for example after a restart.
 */
export class GroupReplyRequester {
  /**
   * Ids of the user's messages to which the members have replied. If moderation refuses a later
   * request that also contains such messages, the app must not delete them.
   */
  private readonly answeredIds = new Set<string>();
  /**
   * The replies that `claimReplyTo` has claimed and `requestReplyTo` has not requested yet, by the
   * id of the user's message.
   */
  private readonly claimedReplies = new Map<string, PendingGroupReply>();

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
    if (!hasChatDatabaseLock() || !chat.isOnScreen()) return;

    const questions = [GREETING_TRIGGER_MESSAGE, ...chat.getView().messages];
    const claimed = await getDueRepliesAndMarkAsFetching(chat.chatId, questions);
    for (const record of claimed) {
      showError(null);
      const pendingReply = PendingGroupReply.fromClaimed(chat.chatId, record);
      if (record.messageId === GREETING_TRIGGER_MESSAGE.id) {
        void this.runRoundAndShowFailure('greeting', pendingReply);
      } else {
        void this.runReplyRound(pendingReply);
      }
    }
  }

  /**
   * Call this as soon as the message exists, so that the app still requests the reply after a
   * restart. Reserves the reply for `requestReplyTo`, so that no other code requests the same
   * reply.
   */
  claimReplyTo(question: LocalMessage): void {
    const { id } = question;
    if (this.claimedReplies.has(id)) return;
    const pendingReply = PendingGroupReply.claim(this.input.chat.chatId, question);
    if (pendingReply) this.claimedReplies.set(id, pendingReply);
  }

  /** Makes the members of the group reply to a message of the user. */
  async requestReplyTo(question: LocalMessage): Promise<void> {
    this.claimReplyTo(question);
    // If another request is already fetching the reply to `question`, `pendingReply` is undefined.
    // The members then write additional messages, which the app does not request again after a
    // restart.
    const pendingReply = this.claimedReplies.get(question.id);
    this.claimedReplies.delete(question.id);
    await this.runReplyRound(pendingReply);
  }

  /**
   * Requests the members' reply to the user's last message. If the user has not written anything,
   * the members continue the conversation among themselves.
   */
  async requestReplyToLastMessage(): Promise<void> {
    const { messages } = this.input.chat.latest.getView();
    const question = messages.findLast(({ role }) => role === 'user');
    if (question) await this.requestReplyTo(question);
    else await this.runReplyRound();
  }

  /**
   * Lets the members write a reply, and then refetches the user's balance, because replies cost
   * money.
   */
  private async runReplyRound(pendingReply?: PendingGroupReply): Promise<void> {
    await this.runRoundAndShowFailure('reply', pendingReply);
    if (!this.input.chat.session.aborted) this.input.refetchBalance();
  }

  /**
   * Lets the members write their next messages, and shows an error if this fails. Then records
   * whether the app must request `pendingReply`, the reply that the user is waiting for, again.
   */
  private async runRoundAndShowFailure(
    purpose: GroupReplyPurpose,
    pendingReply?: PendingGroupReply,
  ): Promise<void> {
    const { groupId, chat, runRound } = this.input;
    const attempt = new GroupReplyAttempt(groupId, chat);
    const outcome = await requestAndShowGroupReply({
      attempt,
      runRound,
      purpose,
      pendingReply,
      onReplied: (messageIds) => messageIds.forEach((id) => this.answeredIds.add(id)),
    });
    if (outcome.kind === 'failed') {
      await pendingReply?.endFailedAttempt();
      if (!attempt.isOver) await this.handleFailure(outcome);
    } else {
      pendingReply?.endAttempt(attempt.isHandedOver ? 'retryByApp' : 'settled');
    }
  }

  private async handleFailure({ error, askedIds }: FailedGroupReply): Promise<void> {
    const { groupId, chat, showError, onCrisis } = this.input;
    const unansweredIds = askedIds.filter((id) => !this.answeredIds.has(id));
    await handleGroupReplyFailure({ groupId, chat, error, unansweredIds, showError, onCrisis });
  }
}
