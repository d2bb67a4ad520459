import { createMessage, createReplyMessageId } from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import { getGroupById } from '@/core/state';
import type { LocalMessage } from '@/model';
import { addUnreadCount } from '@/roles/unread';
import { deleteFromChat } from '../../session/sending/editMessages';
import { reveal, stage, unstage } from '../../session/sending/stagedMessages';
import { removeLocalMessages } from '../../session/sending/storeMessages';
import { autoTranslate } from '../../translation/useAutoTranslate';
import { getStorableAvatar } from '../records/changeGroup';
import type { GroupRoundMessage } from '../rounds/types';
import { isGroupScreenActive } from './activeGroupScreens';
import type { RoundAttempt } from './RoundAttempt';
import { trackReceivedGroupMessage } from './groupTracking';
import { showAsGroupPreview } from './groupPreview';

const getMessageIds = (messages: LocalMessage[]): string[] => messages.map(({ id }) => id);

/**
 * Creates the message for a sentence of a member. `startTime` and `jobId` are the same for all
 * sentences of a round.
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
    groupSenderAvatar: getStorableAvatar(senderAvatar),
  });
  const message = createMessage('assistant', content, { syncStatus: 'pending' });
  return {
    ...message,
    // If a round is fetched again after a restart, its messages get the same ids, so they are not
    // stored twice.
    id: jobId ? createReplyMessageId(jobId, sequence) : message.id,
    createdAt: startTime + sequence,
  };
}

/**
 * Stores the messages of one round, and then shows them one by one. If no screen shows the group,
 * all messages are shown together and count as unread.
 */
export class RoundDelivery {
  /** All messages of the round. The index is the message's `sequence`. */
  private messages: LocalMessage[] = [];
  /** Messages that are stored but not shown yet. */
  private hidden: LocalMessage[] = [];
  /** Whether `start` was called, so that some messages may already be visible. */
  private isStarted = false;
  /**
   * When the chat was last cleared before this round. A different time later means that the chat
   * was cleared during the round.
   */
  private readonly clearTimeBefore: number | undefined;

  constructor(private readonly run: RoundAttempt) {
    this.clearTimeBefore = getGroupById(run.groupId)?.clearMessagesTs;
  }

  /**
   * Stores and uploads the messages, but keeps them hidden until they are shown one by one. After a
   * restart of the app, all of them are visible. Never rejects.
   */
  async store(roundMessages: GroupRoundMessage[], jobId?: string): Promise<void> {
    const startTime = this.getStartTime();
    this.messages = roundMessages.map((message) => createGroupMessage(message, startTime, jobId));
    this.hidden = this.messages;
    await stage(this.run.chat, this.messages);
  }

  /**
   * Allows the messages to be shown. If no screen shows the group, all messages are shown together
   * and count as unread.
   */
  start(): void {
    this.isStarted = true;
    this.messages.forEach((message) => autoTranslate(message, { detectSourceLanguage: true }));
    if (!isGroupScreenActive(this.run.groupId)) this.show(this.hidden);
  }

  /**
   * Shows a message, unless `start` has already shown all messages because no screen showed the
   * group.
   */
  readonly showNext = ({ sequence }: GroupRoundMessage): void => {
    this.run.throwIfOver();
    const message = this.messages[sequence];
    if (!message) return;
    trackReceivedGroupMessage(this.run.groupId, message);
    if (this.hidden.includes(message)) this.show([message]);
  };

  /**
   * Ensures that no message stays hidden. Call this when the round has ended, for whatever reason.
   */
  finish(): void {
    if (this.run.isHandedOver) this.keepForNextLoad();
    else if (this.run.isOver) this.deleteAfterClear();
    else if (this.hidden.length > 0) this.showRestOrDiscard();
  }

  /**
   * Keeps the messages, because the user has signed out or another tab has taken over the chats.
   * The next load of the chat shows them.
   */
  private keepForNextLoad(): void {
    unstage(this.messages);
  }

  /**
   * Handles the hidden messages of a cancelled round. If some messages may already be visible,
   * shows the others, so that the conversation is complete. Otherwise deletes all of them.
   */
  private showRestOrDiscard(): void {
    if (this.isStarted) {
      this.show(this.hidden);
      return;
    }
    unstage(this.hidden);
    deleteFromChat(this.run.chat.latest, getMessageIds(this.hidden));
  }

  /**
   * Returns the time of the first message of the round. It is later than the times of all earlier
   * messages, even if one of them came from a device whose clock is ahead.
   */
  private getStartTime(): number {
    const { chat, groupId } = this.run;
    const lastShownTime = chat.latest.getView().messages.at(-1)?.createdAt ?? 0;
    const lastListedTime = getGroupById(groupId)?.lastMessageTime ?? 0;
    return Math.max(getServerTime(), lastShownTime + 1, lastListedTime + 1);
  }

  private show(messages: LocalMessage[]): void {
    const { groupId, chat } = this.run;
    this.hidden = this.hidden.filter((message) => !messages.includes(message));
    messages.forEach((message) => reveal(chat, message));
    if (!isGroupScreenActive(groupId)) addUnreadCount(groupId, messages.length);
    const last = messages.at(-1);
    if (last) showAsGroupPreview(groupId, last);
  }

  /** Deletes all messages of this round, because the group was cleared or dismissed meanwhile. */
  private deleteAfterClear(): void {
    const { groupId, chat } = this.run;
    unstage(this.messages);
    // Delete the messages on this device. If the chat was cleared, also delete those on the server
    // that are newer than the clearing. If the group was dismissed, the server has deleted all of
    // them.
    removeLocalMessages(chat.latest, getMessageIds(this.messages));
    const clearTime = getGroupById(groupId)?.clearMessagesTs;
    if (clearTime === undefined || clearTime === this.clearTimeBefore) return;
    const laterMessages = this.messages.filter(({ createdAt }) => createdAt > clearTime);
    if (laterMessages.length > 0) deleteFromChat(chat.latest, getMessageIds(laterMessages));
  }
}
