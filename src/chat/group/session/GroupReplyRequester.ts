import type { LocalMessage } from '@/model';
import { hasChatDatabaseLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import {
  loadPendingReplies,
  recordPendingReply,
  type PendingReply,
} from '../../session/replies/pendingReplies';
import { getDueRepliesAndMarkAsFetching } from '../../session/replies/replyAttempts';
import { findExistingGroup, updateGroup } from '../records/updateGroup';
import type { GroupReplyRequest, GroupReplyResult } from '../rounds/types';
import {
  claimReplyTo,
  fetchPendingGroupReply,
  type GroupReplyOrder,
} from './fetchPendingGroupReply';
import { getGroupMessageText } from './getGroupMessageText';
import { GREETING_TRIGGER_MESSAGE } from './greetingPrompt';
import { GroupReplyAttempt } from './GroupReplyAttempt';
import { handleGroupReplyFailure } from './handleGroupReplyFailure';
import { findPossiblyRefusedMessageIds } from './refusedMessages';
import { requestAndShowGroupReply } from './requestAndShowGroupReply';

interface GroupReplyRequesterInput {
  /** The group's id on this device. The server uses `cid` instead. */
  groupId: string;
  chat: ChatController;
  /**
   * Lets the AI write the members' reply, and passes the reply to the callbacks of `request`. If
   * several replies are requested, they are passed on one after another.
   */
  runRound: (request: GroupReplyRequest) => Promise<GroupReplyResult>;
  /** Shows why the members could not reply. Null hides the error. */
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
 * Requests and shows the replies of a group's members. The methods never reject. This object has no
 * state of its own: `pendingReplies.ts` stores the pending replies.
 */
export class GroupReplyRequester {
  constructor(private readonly input: GroupReplyRequesterInput) {}

  /**
   * Requests all replies that the user is still waiting for, for example after a restart of the
   * app. In a new group, also requests a greeting from the members.
   */
  async requestPendingReplies(): Promise<void> {
    const { groupId, chat, showError } = this.input;
    await loadPendingReplies();
    if (!hasChatDatabaseLock() || !chat.isOnScreen()) return;

    if (findExistingGroup(groupId)?.kickoffPending) {
      recordPendingReply(chat.chatId, [GREETING_TRIGGER_MESSAGE]);
      updateGroup(groupId, { kickoffPending: undefined });
    }
    const messages = [GREETING_TRIGGER_MESSAGE, ...chat.getView().messages];
    const pendingReplies = await getDueRepliesAndMarkAsFetching(chat.chatId, messages);
    if (pendingReplies.length > 0) showError(null);
    await Promise.all(pendingReplies.map((reply) => this.requestReply(reply.messageId, reply)));
  }

  /**
   * Requests a reply to a new message. Records the pending reply immediately, so that a crash does
   * not lose it. Skips images and recordings that were not converted to text, because the members
   * can only read text.
   */
  async requestReplyTo(question: LocalMessage): Promise<void> {
    if (!getGroupMessageText(question.content)) return;
    const pendingReply = claimReplyTo(this.input.chat.chatId, question);
    if (pendingReply) await this.requestReply(question.id, pendingReply);
  }

  /**
   * Requests a reply to the user's last message, because the user has pressed "Try again". If the
   * user has not written anything, the members continue the conversation among themselves.
   */
  async requestReplyToLastMessage(): Promise<void> {
    const { chat } = this.input;
    const question = chat.getView().messages.findLast(({ role }) => role === 'user');
    // If the reply is already being fetched, `pendingReply` is undefined. Request a new reply
    // anyway, because the user has pressed "Try again".
    const pendingReply = question && claimReplyTo(chat.chatId, question);
    await this.requestReply(question?.id, pendingReply);
  }

  /**
   * Makes one attempt to get a reply, and shows an error if the attempt fails. Without a
   * `pendingReply`, the app does not request the reply again after a restart.
   */
  private async requestReply(
    questionId: string | undefined,
    pendingReply: PendingReply | undefined,
  ): Promise<void> {
    const { groupId, chat, runRound, showError, onCrisis, refetchBalance } = this.input;
    const purpose = questionId === GREETING_TRIGGER_MESSAGE.id ? 'greeting' : 'reply';
    const attempt = new GroupReplyAttempt(groupId, chat);
    const requestAndShow = (order?: GroupReplyOrder) =>
      requestAndShowGroupReply({ attempt, purpose, runRound, order });
    const outcome = pendingReply
      ? await fetchPendingGroupReply(chat, pendingReply, requestAndShow)
      : await requestAndShow();
    if (outcome.kind === 'failed' && attempt.getState() === 'active') {
      await handleGroupReplyFailure({
        groupId,
        chat,
        error: outcome.error,
        possiblyRefusedIds: findPossiblyRefusedMessageIds(outcome.questions, questionId),
        showError,
        onCrisis,
      });
    }
    if (purpose === 'reply' && !chat.session.aborted) refetchBalance();
  }
}
