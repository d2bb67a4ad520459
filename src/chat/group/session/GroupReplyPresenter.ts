import { createMessage, deriveReplyMessageId } from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import { getGroupById } from '@/core/state';
import type { LocalMessage } from '@/model';
import { addUnreadCount } from '@/roles/unread';
import { deleteMessagesFromChat } from '../../session/sending/editMessages';
import { reveal, stage, stopHidingMessages } from '../../session/sending/stagedMessages';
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
 * 3. `showMessage` shows one message.
 * 4. `finish` ensures that no message stays hidden. Always call `finish`, even after an error or if
 *    nothing was stored.
 */
export class GroupReplyPresenter {
  /**
   * All messages of the round. Each message contains one sentence. The keys are the positions of
   * the sentences in the round (`sequence`).
   */
  private messages = new Map<number, LocalMessage>();
  /** The messages that are stored but not shown yet. */
  private hidden: LocalMessage[] = [];
  /** Whether `start` was called, so the user may have seen some of the messages. */
  private isStarted = false;

  constructor(private readonly attempt: GroupReplyAttempt) {}

  /**
   * Stores and uploads all messages of the round, but does not show them yet. If the app restarts,
   * all of them appear at once. Never rejects.
   */
  async store(roundMessages: GroupRoundMessage[], jobId?: string): Promise<void> {
    const startTime = this.getStartTime();
    this.messages = new Map(
      roundMessages.map((message) => [
        message.sequence,
        createGroupMessage(message, startTime, jobId),
      ]),
    );
    this.hidden = [...this.messages.values()];
    await stage(this.attempt.chat, this.hidden);
  }

  /**
   * Begins to show the messages. If the user is not in the group's chat, shows all of them
   * immediately, as unread messages.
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
  showMessage({ sequence }: GroupRoundMessage): void {
    this.attempt.throwIfStopped();
    const message = this.messages.get(sequence);
    if (!message) return;
    trackReceivedGroupMessage(this.attempt.groupId, message);
    if (this.hidden.includes(message)) this.show([message]);
  }

  /**
   * Ends the round, so that no message stays hidden. Depending on the state of the attempt, the
   * hidden messages are shown now, appear when the chat is next loaded, or are deleted.
   */
  finish(): void {
    switch (this.attempt.getState()) {
      case 'handedOver':
        // Keep the stored messages, which appear when the chat is loaded again.
        stopHidingMessages([...this.messages.values()]);
        break;
      case 'chatCleared':
        this.deleteAfterClear();
        break;
      case 'active':
        // If the round has ended early, for example because another screen has started a new round,
        // some messages may still be hidden. Show them if the user may have seen a part of the
        // round, so that the conversation is complete. Otherwise, delete them.
        if (this.isStarted) this.show(this.hidden);
        else this.deleteEverywhere(this.hidden);
        break;
    }
  }

  /**
   * Deletes all messages of this round, because the user has cleared the chat or deleted the group
   * in the meantime.
   */
  private deleteAfterClear(): void {
    const messages = [...this.messages.values()];
    stopHidingMessages(messages);
    deleteMessagesFromDeviceOnly(this.attempt.chat.latest, getMessageIds(messages));

    // If `clearTime` is undefined, the whole group was deleted, including its messages on the
    // server. If only the chat was cleared, the server still has all messages that are newer than
    // `clearTime`, so delete those of this round.
    const clearTime = this.attempt.getClearTime();
    if (clearTime === undefined) return;
    this.deleteEverywhere(messages.filter(({ createdAt }) => createdAt > clearTime));
  }

  private deleteEverywhere(messages: LocalMessage[]): void {
    if (messages.length === 0) return;
    stopHidingMessages(messages);
    deleteMessagesFromChat(this.attempt.chat.latest, getMessageIds(messages));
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
    const last = messages.at(-1);
    if (!last) return;
    const { groupId, chat } = this.attempt;
    this.hidden = this.hidden.filter((message) => !messages.includes(message));
    messages.forEach((message) => reveal(chat, message));
    if (!isGroupScreenActive(groupId)) addUnreadCount(groupId, messages.length);
    showAsLastGroupMessageInChatList(groupId, last);
  }
}
