import { getFailureMessage, isAuditRejectError, type AuditRejectError } from '@/ai';
import { EMPTY_REPLY_ERROR, UNREADABLE_REPLY_ERROR } from '@/ai/pipeline/run/replyFailure';
import { isRejectedByServer } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import type { LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { ownsChats } from '@/store';
import type { OpenChat } from '../../session/OpenChat';
import { claimUnansweredReplies, oweReply, readDueReplies } from '../../session/replies/dueReplies';
import { deleteFromChat } from '../../session/sending/editMessages';
import { GroupReplyError } from '../director';
import { changeGroup } from '../records/changeGroup';
import { refreshGroups } from '../records/refreshGroups';
import type { GroupRoundRequest, GroupRoundResult } from '../rounds/types';
import { GREETING_PLACEHOLDER } from './greetingPrompt';
import { GroupRun } from './GroupRun';
import { trackRoundFailure } from './groupTracking';
import { OwedGroupReply } from './OwedGroupReply';
import { playRound, type RoundPurpose } from './playRound';
import { refreshGroupPreview } from './groupPreview';
import { EmptyGroupError, getOpenGroup } from './roundQuestion';
import { RoundDelivery } from './RoundDelivery';

/** The warning code of moderation for messages that suggest self-harm. */
const SELF_HARM_WARNING = 'self_harm_or_suicidal_ideation';

interface GroupRepliesInput {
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

/** Requests the replies of a group's members for one screen. Its methods never reject. */
export class GroupReplies {
  /** Ids of the user's messages to which the members have replied. */
  private readonly answeredIds = new Set<string>();
  /** Replies that were claimed but not requested yet, by the id of the user's message. */
  private readonly claimedReplies = new Map<string, OwedGroupReply>();

  constructor(private readonly input: GroupRepliesInput) {}

  /**
   * Requests the replies that were owed when the app was closed. In a new group, also requests a
   * greeting from the members.
   */
  async resume(): Promise<void> {
    const { groupId, chat, showError } = this.input;
    if (getOpenGroup(groupId)?.kickoffPending) {
      oweReply(chat.chatId, [GREETING_PLACEHOLDER]);
      changeGroup(groupId, { kickoffPending: undefined });
    }
    await readDueReplies();
    if (!ownsChats() || !chat.isOnScreen()) return;

    const questions = [GREETING_PLACEHOLDER, ...chat.getView().messages];
    const dueReplies = await claimUnansweredReplies(chat.chatId, questions);
    for (const dueReply of dueReplies) {
      showError(null);
      const owedReply = new OwedGroupReply(chat.chatId, dueReply);
      if (dueReply.messageId === GREETING_PLACEHOLDER.id) void this.play('greeting', owedReply);
      else void this.reply(owedReply);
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

  /** Requests the members' reply to a message. Defaults to the user's last message. */
  async answer(question = findLastQuestion(this.input.chat)): Promise<void> {
    if (!question) {
      await this.reply();
      return;
    }
    this.owe(question);
    const owedReply = this.claimedReplies.get(question.id);
    this.claimedReplies.delete(question.id);
    await this.reply(owedReply);
  }

  private async reply(owedReply?: OwedGroupReply): Promise<void> {
    await this.play('reply', owedReply);
    if (!this.input.chat.session.aborted) this.input.refetchBalance();
  }

  /** Runs one round, updates the record of the owed reply, and shows failures. */
  private async play(purpose: RoundPurpose, owedReply?: OwedGroupReply): Promise<void> {
    const { groupId, chat, runRound } = this.input;
    const run = new GroupRun(groupId, chat);
    const delivery = new RoundDelivery(run);
    try {
      const outcome = await playRound({
        run,
        delivery,
        runRound,
        purpose,
        owedReply,
        onReplied: (messageIds) => messageIds.forEach((id) => this.answeredIds.add(id)),
      });
      if (outcome.kind === 'failed') {
        await owedReply?.releaseAfterFailure();
        if (!run.isOver) await this.handleFailure(outcome.error, outcome.askedIds);
      } else {
        owedReply?.release(run.isHandedOver ? 'retryByApp' : 'settled');
      }
    } finally {
      // Call this for every outcome, since no stored message may stay hidden.
      delivery.finish();
    }
  }

  /** Shows the user why there is no reply, unless the group's screen is closing. */
  private async handleFailure(error: unknown, askedIds: string[]): Promise<void> {
    const { groupId, showError } = this.input;
    if (isAuditRejectError(error)) {
      this.handleRefusal(error as AuditRejectError, askedIds);
      return;
    }
    if (isInsufficientBalanceError(error)) {
      showInsufficientBalance();
      return;
    }
    if (error instanceof EmptyGroupError) {
      toast.error(i18n.t('群里没有角色了，请在群聊设置中邀请'));
      return;
    }
    const isDismissed = await this.isDismissedElsewhere(error);
    if (isDismissed) return;
    trackRoundFailure(groupId, error);
    logger.warning('[group] A round has failed', error instanceof Error ? error.name : undefined);
    showError(getErrorText(error));
  }

  /** Deletes the user's messages that moderation has refused. */
  private handleRefusal({ rejectWarning }: AuditRejectError, askedIds: string[]): void {
    const { groupId, chat, onCrisis } = this.input;
    const refusedIds = askedIds.filter((id) => !this.answeredIds.has(id));
    if (refusedIds.length > 0) {
      deleteFromChat(chat.latest, refusedIds);
      void refreshGroupPreview(groupId, chat);
    }
    if (rejectWarning === SELF_HARM_WARNING) onCrisis();
  }

  /**
   * Whether another device has dismissed the group. In that case the group's screen tells the user
   * and closes.
   */
  private async isDismissedElsewhere(error: unknown): Promise<boolean> {
    if (!isRejectedByServer(error, [404, 410])) return false;
    // If the groups cannot be fetched, the caller shows the failure of the round instead.
    await refreshGroups().catch(() => undefined);
    return !getOpenGroup(this.input.groupId);
  }
}

const findLastQuestion = (chat: OpenChat): LocalMessage | undefined =>
  chat.latest.getView().messages.findLast(({ role }) => role === 'user');

function getErrorText(error: unknown): string {
  // Do not show the error's own message, which contains the whole reply of the model.
  if (error instanceof GroupReplyError && error.kind === 'unparsable') {
    return i18n.t(UNREADABLE_REPLY_ERROR);
  }
  return getFailureMessage(error, EMPTY_REPLY_ERROR);
}
