import { createMessage, createReplyMessageId, undisplayedMessageIds } from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import { getGroupById } from '@/core/state';
import type { LocalMessage } from '@/model';
import { addUnreadCount } from '@/roles/unread';
import { deleteFromChat } from '../../session/sending/editMessages';
import { reveal, stage } from '../../session/sending/stagedMessages';
import { removeLocalMessages } from '../../session/sending/storeMessages';
import { autoTranslate } from '../../translation/useAutoTranslate';
import { getStorableAvatar } from '../records/fetchGroupMembers';
import type { GroupRoundMessage } from '../rounds/types';
import { isGroupScreenActive } from './activeGroupScreens';
import type { GroupRun } from './GroupRun';
import { trackReceivedMessage } from './groupTracking';
import { showAsGroupPreview } from './groupPreview';

const toIds = (messages: LocalMessage[]): string[] => messages.map(({ id }) => id);

/**
 * Creates the message for a sentence of a member. All sentences of a round have the same start time
 * and the same job.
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
    // A round that is fetched again after a restart gets the same ids, so it is not stored twice.
    id: jobId ? createReplyMessageId(jobId, sequence) : message.id,
    createdAt: startTime + sequence,
  };
}

/**
 * Brings the messages of one round into the chat. All are stored first, and then shown one by one.
 * If no screen shows the group, all appear at once and count as unread.
 */
export class RoundDelivery {
  private messages: LocalMessage[] = [];
  /** Stored messages that the chat does not show yet. */
  private hidden: LocalMessage[] = [];
  private isStarted = false;
  private readonly clearTimeBefore: number | undefined;

  constructor(private readonly run: GroupRun) {
    this.clearTimeBefore = getGroupById(run.groupId)?.clearMessagesTs;
  }

  /** Stores and uploads the messages, but keeps them hidden. A restart shows them. Never rejects. */
  async store(roundMessages: GroupRoundMessage[], jobId?: string): Promise<void> {
    const startTime = this.getStartTime();
    this.messages = roundMessages.map((message) => createGroupMessage(message, startTime, jobId));
    this.hidden = this.messages;
    await stage(this.run.chat, this.messages);
  }

  /** Allows the stored messages to appear. */
  start(): void {
    this.isStarted = true;
    this.messages.forEach((message) => autoTranslate(message, { detectSourceLanguage: true }));
    if (!isGroupScreenActive(this.run.groupId)) this.show(this.hidden);
  }

  /** Shows the next message, unless it appeared when the user left the group. */
  readonly showNext = ({ sequence }: GroupRoundMessage): void => {
    this.run.throwIfOver();
    const message = this.messages[sequence];
    if (!message) return;
    trackReceivedMessage(this.run.groupId, message);
    if (this.hidden.includes(message)) this.show([message]);
  };

  /** Call it when the round has ended, however it has ended, so that no message stays hidden. */
  finish(): void {
    if (this.run.isHandedOver) {
      this.messages.forEach(({ id }) => undisplayedMessageIds.delete(id));
      return;
    }
    if (this.run.isOver) {
      this.removeAll();
      return;
    }
    if (this.hidden.length === 0) return;
    // The round was cancelled. The user keeps the whole conversation if its first part has appeared.
    if (this.isStarted) this.show(this.hidden);
    else this.removeHidden();
  }

  /** Returns a time after every earlier message, even if it came from a device whose clock is ahead. */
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

  private removeHidden(): void {
    this.hidden.forEach(({ id }) => undisplayedMessageIds.delete(id));
    deleteFromChat(this.run.chat.latest, toIds(this.hidden));
  }

  /** Removes the messages of a group that was cleared or dismissed meanwhile. */
  private removeAll(): void {
    const { groupId, chat } = this.run;
    this.messages.forEach(({ id }) => undisplayedMessageIds.delete(id));
    removeLocalMessages(chat.latest, toIds(this.messages));
    // The server has deleted a dismissed group. In a cleared one, it has deleted only the messages
    // from before the clear.
    const clearTime = getGroupById(groupId)?.clearMessagesTs;
    if (clearTime === undefined || clearTime === this.clearTimeBefore) return;
    const laterMessages = this.messages.filter(({ createdAt }) => createdAt > clearTime);
    if (laterMessages.length > 0) deleteFromChat(chat.latest, toIds(laterMessages));
  }
}
