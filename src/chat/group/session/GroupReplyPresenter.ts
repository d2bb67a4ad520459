import type { LocalMessage } from '@/model';
import { addUnreadCount } from '@/roles/unread';
import { deleteMessagesFromChat } from '../../session/sending/editMessages';
import { reveal, stage, stopHidingMessages } from '../../session/sending/stagedMessages';
import { deleteMessagesFromDeviceOnly } from '../../session/sending/storeMessages';
import { autoTranslate } from '../../translation/autoTranslate';
import { isGroupScreenActive } from './activeGroupScreens';
import type { GroupReplyAttempt, GroupReplyOutcome } from './GroupReplyAttempt';
import { showAsLastGroupMessageInChatList } from './groupPreview';
import { trackReceivedGroupMessage } from './groupTracking';

/**
 * Shows the messages of one reply one after another. All messages are stored before the first of
 * them appears, so that the paid reply survives a crash.
 *
 * Call `store`, then `start`, then `showMessage` for each message. Always call `finish` at the end.
 */
export class GroupReplyPresenter {
  private messages: LocalMessage[] = [];
  /** The messages that are stored but not shown yet. */
  private hidden: LocalMessage[] = [];

  constructor(private readonly attempt: GroupReplyAttempt) {}

  /**
   * Stores and uploads the messages, but does not show them yet. The messages are not lost if the
   * app crashes before the promise resolves. Never rejects.
   */
  async store(messages: LocalMessage[]): Promise<void> {
    this.messages = messages;
    this.hidden = messages;
    await stage(this.attempt.chat, messages);
  }

  /**
   * Begins to show the messages. If the user is not in the group's chat, shows all of them
   * immediately, as unread messages.
   */
  start(): void {
    this.messages.forEach((message) => autoTranslate(message, { detectSourceLanguage: true }));
    if (!isGroupScreenActive(this.attempt.groupId)) this.show(this.hidden);
  }

  /** Shows the message at this position in the reply, unless it is already visible. */
  showMessage(index: number): void {
    const message = this.messages[index];
    if (!message) return;
    // `start` may have shown the message already, but has not sent this analytics event.
    trackReceivedGroupMessage(this.attempt.groupId, message);
    if (this.hidden.includes(message)) this.show([message]);
  }

  /** Shows or deletes the messages that are still hidden, depending on how the attempt has ended. */
  finish(outcome: GroupReplyOutcome['kind']): void {
    if (this.hidden.length === 0) return;
    const { chat } = this.attempt;
    const hiddenIds = this.hidden.map(({ id }) => id);
    const isPartlyShown = this.hidden.length < this.messages.length;
    switch (outcome) {
      case 'completed':
      case 'failed':
        this.show(this.hidden);
        break;
      case 'superseded':
        // If the user has already seen a part of this reply, show the rest.
        if (isPartlyShown) this.show(this.hidden);
        else deleteMessagesFromChat(chat, hiddenIds);
        break;
      case 'handedOver':
        // Keep the messages. They appear when the chat is loaded again.
        break;
      case 'cancelled':
        // The user has cleared the chat or deleted the group. That request also deletes these
        // messages on the server, so no second request is needed.
        deleteMessagesFromDeviceOnly(chat, hiddenIds);
        break;
    }
    stopHidingMessages(this.hidden);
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
