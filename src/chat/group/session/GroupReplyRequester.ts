import { memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import { loadPendingReplies, recordPendingReply } from '../../session/replies/pendingReplies';
import { findExistingGroup, updateGroup } from '../records/updateGroup';
import type { GroupReplyRequest, GroupReplyResult } from '../rounds/types';
import { getGroupMessageText } from './getGroupMessageText';
import { GREETING_TRIGGER_MESSAGE } from './greetingPrompt';
import { GroupReplyAttempt, type UserMessageInGroupRequest } from './GroupReplyAttempt';
import { handleGroupReplyFailure } from './handleGroupReplyFailure';
import { PendingGroupReply } from './PendingGroupReply';
import { requestAndShowGroupReply, type GroupReplyPurpose } from './requestAndShowGroupReply';

interface GroupReplyRequesterInput {
  /** The group's id on this device. The server uses `cid` instead. */
  groupId: string;
  chat: ChatController;
  /** Requests and shows a round. Several rounds are shown one after another. */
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

/**
 * Ids of the user's messages that moderation has approved. If moderation refuses a later request
 * that also contains such messages, the app must not delete them. All screens share the ids, because
 * another screen of the same group may request the reply.
 */
const getApprovedUserMessageIds = memoizeUntilSignOut(() => new Set<string>());

/**
 * Requests the replies of a group's members for one screen. The methods never reject.
 *
 * The device stores a record of each reply that the user is waiting for (`PendingGroupReply`), so
 * that a restart does not lose the reply:
 * 1. `claimReplyTo` adds the record as soon as the user's message exists.
 * 2. `requestReplyTo` lets the AI write the reply as soon as the message is stored.
 *
 * `resume` requests the replies whose records still exist, for example after a restart.
 */
export class GroupReplyRequester {
  /**
   * Replies that are reserved ("claimed") for this object, so that no other code requests them, and
   * that it has not requested yet. The keys are the ids of the user's messages.
   */
  private readonly claimedReplies = new Map<string, PendingGroupReply>();
  /** Ids of the user's messages that had no reply when `claimReplyTo` or `resume` was called. */
  private readonly newQuestionIds = new Set<string>();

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
    const pendingReplies = await PendingGroupReply.claimAllDue(chat.chatId, questions);
    for (const pendingReply of pendingReplies) {
      const { messageId } = pendingReply;
      showError(null);
      this.newQuestionIds.add(messageId);
      const purpose = messageId === GREETING_TRIGGER_MESSAGE.id ? 'greeting' : 'reply';
      void this.requestRound(purpose, pendingReply);
    }
  }

  /**
   * Records that the user is waiting for a reply to a new message, so that the app still requests
   * the reply after a restart. Until `requestReplyTo` is called, no other code requests the reply.
   */
  claimReplyTo(question: LocalMessage): void {
    const { id } = question;
    this.newQuestionIds.add(id);
    if (this.claimedReplies.has(id)) return;
    const pendingReply = PendingGroupReply.claim(this.input.chat.chatId, question);
    if (pendingReply) this.claimedReplies.set(id, pendingReply);
  }

  /**
   * Makes the members reply to a message of the user. Does nothing for images and recordings that
   * could not be converted to text, because the members can only read text.
   */
  async requestReplyTo(question: LocalMessage): Promise<void> {
    if (getGroupMessageText(question.content)) await this.claimAndRequestReplyTo(question);
  }

  /**
   * Requests the members' reply to the user's last message. If the user has not written anything,
   * the members continue the conversation among themselves.
   */
  async requestReplyToLastMessage(): Promise<void> {
    const { messages } = this.input.chat.latest.getView();
    const question = messages.findLast(({ role }) => role === 'user');
    if (question) await this.claimAndRequestReplyTo(question);
    else await this.requestRound('reply');
  }

  private async claimAndRequestReplyTo(question: LocalMessage): Promise<void> {
    const { id } = question;
    // If another request is already fetching the reply to `question`, `pendingReply` is undefined.
    // Request a second reply anyway, because the user may have pressed the button to try again. The
    // device has no record of the second reply, so the app does not request it again after a
    // restart.
    const pendingReply =
      this.claimedReplies.get(id) ?? PendingGroupReply.claim(this.input.chat.chatId, question);
    this.claimedReplies.delete(id);
    await this.requestRound('reply', pendingReply);
  }

  /** Makes one attempt to get a reply, and shows an error if the attempt fails. */
  private async requestRound(
    purpose: GroupReplyPurpose,
    pendingReply?: PendingGroupReply,
  ): Promise<void> {
    const { groupId, chat, runRound, showError, onCrisis, refetchBalance } = this.input;
    const attempt = new GroupReplyAttempt(groupId, chat);
    const request = () =>
      requestAndShowGroupReply({
        attempt,
        runRound,
        purpose,
        pendingReply,
        onApproved: (questions) =>
          questions.forEach(({ id }) => getApprovedUserMessageIds().add(id)),
      });
    const outcome = await (pendingReply ? pendingReply.runAttempt(request) : request());
    if (outcome.kind === 'failed' && attempt.getState() === 'active') {
      const { error, questions } = outcome;
      const unapprovedIds = this.findUnapprovedIds(questions);
      await handleGroupReplyFailure({ groupId, chat, error, unapprovedIds, showError, onCrisis });
    }
    // After a greeting, the balance is refetched with the next reply.
    if (purpose === 'reply' && !chat.session.aborted) refetchBalance();
  }

  /** Returns the ids of the messages that moderation may have refused. */
  private findUnapprovedIds(questions: UserMessageInGroupRequest[]): string[] {
    const isUnapproved = ({ id, hasLaterReply }: UserMessageInGroupRequest) =>
      !getApprovedUserMessageIds().has(id) &&
      // If a member has replied after the message, moderation has usually approved the message.
      // This is not certain for new messages (`newQuestionIds`): an image or a recording may have
      // been converted to text only after that reply, so moderation may not have checked the text
      // yet.
      (!hasLaterReply || this.newQuestionIds.has(id));
    return questions.filter(isUnapproved).map(({ id }) => id);
  }
}
