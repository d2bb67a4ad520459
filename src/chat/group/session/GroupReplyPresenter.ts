import { createMessage, deriveReplyMessageId } from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import { getGroupById } from '@/core/state';
import type { LocalMessage } from '@/model';
import { addUnreadCount } from '@/roles/unread';
import { deleteFromChat } from '../../session/sending/editMessages';
import { reveal, showMessagesOnNextLoad, stage } from '../../session/sending/stagedMessages';
import { deleteMessagesFromDeviceOnly } from '../../session/sending/storeMessages';
import { autoTranslate } from '../../translation/useAutoTranslate';
import { getStorableAvatarUrl } from '../records/updateGroup';
import type { GroupRoundMessage } from '../rounds/types';
import { isGroupScreenActive } from './activeGroupScreens';
import type { GroupReplyAttempt } from './GroupReplyAttempt';
import { trackReceivedGroupMessage } from './groupTracking';
import { showAsLastGroupMessageInChatList } from './groupPreview';

const getMessageIds = (messages: LocalMessage[]): string[] => messages.map(({ id }) => id);

/**
 * Creates the chat message for one sentence of a group member. `startTime` and `jobId` are the same
 * for all sentences of the group's reply.
 */
function createGroupMessage(
  { sequence, sentence, senderId, senderName, senderAvatar }: GroupRoundMessage,
  startTime: number,
  jobId?: string,
): LocalMessage {
  const content = JSON.stringify({
    type: 'text',
    content: sentence,
    groupSenderId: senderId,
    groupSenderName: senderName,
    groupSenderAvatar: getStorableAvatarUrl(senderAvatar),
  });
  const message = createMessage('assistant', content, { syncStatus: 'pending' });
  return {
    ...message,
    // If a round is fetched again after a restart, its messages get the same ids, so they are not
    // stored twice.
    id: jobId ? deriveReplyMessageId(jobId, sequence) : message.id,
    createdAt: startTime + sequence,
  };
}

/**
 * Stores the messages of one round, and then shows them one by one:
 * 1. `store` stores all messages, but hides them.
 * 2. `start` begins to show the messages. If no screen shows the group, all messages appear
 *    together.
 * 3. `showNext` shows the next message.
 * 4. `finish` ensures that no message stays hidden. Always call `finish`, even after an error.
 */
export class GroupReplyPresenter {
  /**
   * All messages of the round. The index of a message is its `sequence`, the number of its sentence
   * in the round.
   */
  private messages: LocalMessage[] = [];
  /** The messages that are stored but not shown yet. */
  private hidden: LocalMessage[] = [];
  /**
   * Whether `start` was called, so the user may have seen some of the messages. If the round then
   * ends early, `finish` shows the remaining messages instead of deleting them.
   */
  private isStarted = false;

  constructor(private readonly attempt: GroupReplyAttempt) {}

  /**
   * Stores and uploads all messages of the round, but does not show them yet. If the app restarts,
   * all of them appear at once. Never rejects.
   */
  async store(roundMessages: GroupRoundMessage[], jobId?: string): Promise<void> {
    const startTime = this.getStartTime();
    this.messages = roundMessages.map((message) => createGroupMessage(message, startTime, jobId));
    this.hidden = this.messages;
    await stage(this.attempt.chat, this.messages);
  }

  /**
   * Call this before `showNext`, which shows one message at a time. If the user is not in the
   * group's chat, `start` shows all messages immediately, as unread messages.
   */
  start(): void {
    this.isStarted = true;
    this.messages.forEach((message) => autoTranslate(message, { detectSourceLanguage: true }));
    if (!isGroupScreenActive(this.attempt.groupId)) this.show(this.hidden);
  }

  /**
   * Shows a message of the round, unless it is already visible. Sends an analytics event in both
   * cases.
   */
  readonly showNext = ({ sequence }: GroupRoundMessage): void => {
    this.attempt.throwIfOver();
    const message = this.messages[sequence];
    if (!message) return;
    trackReceivedGroupMessage(this.attempt.groupId, message);
    if (this.hidden.includes(message)) this.show([message]);
  };

  /**
   * Ends the round. Messages that are still hidden are shown if the user has already seen a part of
   * the round, and deleted if not. If the chat was cleared, all messages of the round are deleted.
   * After a sign-out, all of them stay stored.
   */
  finish(): void {
    if (this.attempt.isHandedOver) {
      // The user has signed out, or another tab has taken over the chats. Keep the stored messages,
      // which appear when the chat is loaded again.
      showMessagesOnNextLoad(this.messages);
      return;
    }
    if (this.attempt.isOver) {
      this.deleteAfterClear();
      return;
    }
    if (this.hidden.length === 0) return;
    // The round has ended although some messages are still hidden, for example because another
    // screen has started a new round.
    if (this.isStarted) {
      // Show the remaining messages together, so that the conversation is complete.
      this.show(this.hidden);
    } else {
      // The user has not seen any message of this round, so delete the messages.
      showMessagesOnNextLoad(this.hidden);
      deleteFromChat(this.attempt.chat.latest, getMessageIds(this.hidden));
    }
  }

  /** Deletes all messages of this round, because the chat was cleared or the group was dismissed. */
  private deleteAfterClear(): void {
    const { chat, clearTime } = this.attempt;
    showMessagesOnNextLoad(this.messages);
    deleteMessagesFromDeviceOnly(chat.latest, getMessageIds(this.messages));

    // After a chat is cleared, the server keeps messages that are newer than `clearTime`, so delete
    // them there, too. If the group was dismissed (no `clearTime`), the server has already deleted
    // all messages.
    if (clearTime === undefined) return;
    const newerMessages = this.messages.filter(({ createdAt }) => createdAt > clearTime);
    if (newerMessages.length > 0) deleteFromChat(chat.latest, getMessageIds(newerMessages));
  }

  /**
   * Returns the time of the first message of the round. It is later than the times of all earlier
   * messages, even if one of them came from a device whose clock is ahead.
   */
  private getStartTime(): number {
    const { chat, groupId } = this.attempt;
    const lastShownTime = chat.latest.getView().messages.at(-1)?.createdAt ?? 0;
    const lastListedTime = getGroupById(groupId)?.lastMessageTime ?? 0;
    return Math.max(getServerTime(), lastShownTime + 1, lastListedTime + 1);
  }

  private show(messages: LocalMessage[]): void {
    const { groupId, chat } = this.attempt;
    this.hidden = this.hidden.filter((message) => !messages.includes(message));
    messages.forEach((message) => reveal(chat, message));
    if (!isGroupScreenActive(groupId)) addUnreadCount(groupId, messages.length);
    const last = messages.at(-1);
    if (last) showAsLastGroupMessageInChatList(groupId, last);
  }
}
