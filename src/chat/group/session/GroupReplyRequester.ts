import type { LocalMessage } from '@/model';
import { ownsChats } from '@/store';
import type { OpenChat } from '../../session/OpenChat';
import {
  claimMissingReplies,
  loadOwedReplies,
  recordOwedReply,
} from '../../session/replies/owedReplies';
import { changeGroup, getExistingGroup } from '../records/changeGroup';
import type { GroupRoundRequest, GroupRoundResult } from '../rounds/types';
import { GREETING_PLACEHOLDER } from './greetingPrompt';
import { RoundAttempt } from './RoundAttempt';
import { OwedGroupReply } from './OwedGroupReply';
import { requestAndShowRound, type RoundOutcome, type RoundPurpose } from './requestAndShowRound';
import { reportRoundFailure } from './reportRoundFailure';
import { RoundDelivery } from './RoundDelivery';

interface GroupReplyRequesterInput {
  /** The group's id on this device. */
  groupId: string;
  chat: OpenChat;
  runRound: (request: GroupRoundRequest) => Promise<GroupRoundResult>;
  /** Shows why a round has failed. Null hides the error. */
  showError: (message: string | null) => void;
  /** Called when a message suggests that the user may harm themselves. */
  onCrisis: () => void;
  /**
   * Refetches the user's balance. Called after each attempt to get a reply, since the user may have
   * been charged.
   */
  refetchBalance: () => unknown;
}

type FailedRound = Extract<RoundOutcome, { kind: 'failed' }>;

/**
 * Requests the replies of a group's members for one screen. A reply goes through these steps:
 * 1. `owe` records that a message needs a reply. The record survives a restart of the app.
 * 2. `answer` runs a round, in which the AI writes the reply. After a restart, `resume` does this.
 * 3. If the reply is stored or no longer wanted, its record is removed. Otherwise, the reply is
 *    requested again later.
 *
 * The methods never reject, since all functions that they await handle their own errors.
 */
export class GroupReplyRequester {
  /** Ids of the user's messages to which the members have replied. */
  private readonly answeredIds = new Set<string>();
  /**
   * Replies that `owe` has recorded and `answer` has not requested yet, by the id of the user's
   * message. They already count as being fetched, so that `resume`, which runs after each message,
   * does not request them a second time.
   */
  private readonly claimedReplies = new Map<string, OwedGroupReply>();

  constructor(private readonly input: GroupReplyRequesterInput) {}

  /**
   * Requests all owed replies that no round is fetching, such as those from before a restart. In a
   * new group, also requests a greeting from the members.
   */
  async resume(): Promise<void> {
    const { groupId, chat, showError } = this.input;
    if (getExistingGroup(groupId)?.kickoffPending) {
      recordOwedReply(chat.chatId, [GREETING_PLACEHOLDER]);
      changeGroup(groupId, { kickoffPending: undefined });
    }
    await loadOwedReplies();
    if (!ownsChats() || !chat.isOnScreen()) return;

    const questions = [GREETING_PLACEHOLDER, ...chat.getView().messages];
    const dueReplies = await claimMissingReplies(chat.chatId, questions);
    for (const dueReply of dueReplies) {
      showError(null);
      const owedReply = new OwedGroupReply(chat.chatId, dueReply);
      if (dueReply.messageId === GREETING_PLACEHOLDER.id) {
        void this.runAndReport('greeting', owedReply);
      } else {
        void this.requestReply(owedReply);
      }
    }
  }

  /**
   * Records that a message needs a reply. Call this as soon as the message exists, since the app
   * may be closed before `answer` is called.
   */
  owe(question: LocalMessage): void {
    const { id } = question;
    const owedReply =
      this.claimedReplies.get(id) ?? OwedGroupReply.claim(this.input.chat.chatId, question);
    if (owedReply) this.claimedReplies.set(id, owedReply);
  }

  /** Requests the members' reply to a message. */
  async answer(question: LocalMessage): Promise<void> {
    await this.requestReply(this.takeClaimedReply(question));
  }

  /**
   * Requests the members' reply to the user's last message. If the user has not written anything,
   * the members continue the conversation among themselves.
   */
  async answerLastMessage(): Promise<void> {
    const question = findLastUserMessage(this.input.chat);
    if (question) await this.answer(question);
    else await this.requestReply();
  }

  /**
   * Returns the record of the reply to a message, for the round that fetches this reply. Returns
   * undefined if another round is already fetching it. The caller's round then runs without a
   * record, so it is not repeated after a restart.
   */
  private takeClaimedReply(question: LocalMessage): OwedGroupReply | undefined {
    this.owe(question);
    const owedReply = this.claimedReplies.get(question.id);
    this.claimedReplies.delete(question.id);
    return owedReply;
  }

  private async requestReply(owedReply?: OwedGroupReply): Promise<void> {
    await this.runAndReport('reply', owedReply);
    if (!this.input.chat.session.aborted) this.input.refetchBalance();
  }

  /** Runs one round, updates the record of the owed reply, and shows failures. */
  private async runAndReport(purpose: RoundPurpose, owedReply?: OwedGroupReply): Promise<void> {
    const { groupId, chat, runRound } = this.input;
    const run = new RoundAttempt(groupId, chat);
    const delivery = new RoundDelivery(run);
    try {
      const outcome = await requestAndShowRound({
        run,
        delivery,
        runRound,
        purpose,
        owedReply,
        onReplied: (messageIds) => messageIds.forEach((id) => this.answeredIds.add(id)),
      });
      if (outcome.kind === 'failed') {
        await owedReply?.releaseAfterFailure();
        if (!run.isOver) await this.report(outcome);
      } else {
        owedReply?.release(run.isHandedOver ? 'retryByApp' : 'settled');
      }
    } finally {
      // Call this for every outcome, since no stored message may stay hidden.
      delivery.finish();
    }
  }

  private async report({ error, askedIds }: FailedRound): Promise<void> {
    const { groupId, chat, showError, onCrisis } = this.input;
    const unansweredIds = askedIds.filter((id) => !this.answeredIds.has(id));
    await reportRoundFailure({ groupId, chat, error, unansweredIds, showError, onCrisis });
  }
}

const findLastUserMessage = (chat: OpenChat): LocalMessage | undefined =>
  chat.latest.getView().messages.findLast(({ role }) => role === 'user');
