import { comingIds } from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import { AbortedError } from '@/core/events';
import { getGroupById } from '@/core/state';
import type { LocalMessage } from '@/model';
import { addUnreadCount } from '@/roles/unread';
import { ownsChats } from '@/store';
import type { OpenChat } from '../../session/OpenChat';
import { deleteFromChat } from '../../session/sending/editMessages';
import { reveal, stage } from '../../session/sending/stage';
import { removeLocalMessages } from '../../session/sending/storeMessages';
import { autoTranslate } from '../../translation/useAutoTranslate';
import type { GroupRoundMessage } from '../rounds';
import { isGroupScreenActive } from './activeGroupScreens';
import { createGroupMessage } from './createGroupMessage';
import { trackReceived } from './groupTracking';
import { showInList } from './preview';

const toIds = (messages: LocalMessage[]): string[] => messages.map(({ id }) => id);

/**
 * Brings what the members say in one round into the chat: all of it is stored first, and then shown
 * sentence by sentence. Where no screen shows the group, it is there at once and counts as unread.
 */
export class RoundDelivery {
  private messages: LocalMessage[] = [];
  /** Stored, and not shown yet. */
  private coming: LocalMessage[] = [];
  private isStored = false;
  private readonly clearTimeBefore: number | undefined;

  constructor(
    private readonly groupId: string,
    private readonly chat: OpenChat,
    /** The chat was emptied or is another tab's, the group was dismissed, or the session has ended. */
    private readonly isOver: () => boolean,
  ) {
    this.clearTimeBefore = getGroupById(groupId)?.clearMessagesTs;
  }

  /**
   * Stores what the job has written. `onSafe` runs in the moment from which on a restart finds it,
   * and does not have it told again.
   */
  async begin(
    said: GroupRoundMessage[],
    signal: AbortSignal,
    { jobId, onSafe }: { jobId?: string; onSafe: () => void },
  ): Promise<void> {
    this.assertGoesOn();
    const time = this.getReadyTime();
    this.messages = said.map((sentence) => createGroupMessage(sentence, time, jobId));
    this.coming = this.messages;
    const storing = stage(this.chat, this.messages);
    onSafe();
    await storing;
    if (signal.aborted) return;
    this.assertGoesOn();
    this.isStored = true;
    this.messages.forEach((message) => autoTranslate(message, { detectSourceLanguage: true }));
    if (!isGroupScreenActive(this.groupId)) this.show(this.coming);
  }

  readonly say = (sentence: GroupRoundMessage): void => {
    this.assertGoesOn();
    const message = this.messages[sentence.sequence];
    if (!message) return;
    trackReceived(this.groupId, message, sentence);
    if (this.coming.includes(message)) this.show([message]);
  };

  /** Nothing stays hidden, and nothing stays of a chat that was emptied. */
  end(): void {
    if (this.chat.session.aborted || !ownsChats()) {
      this.messages.forEach(({ id }) => comingIds.delete(id));
    } else if (this.isOver()) {
      this.removeAll();
    } else if (this.coming.length > 0) {
      // Another screen's round has taken over. What was ready belongs to the talk that it goes on.
      if (this.isStored) this.show(this.coming);
      else this.remove(this.coming);
    }
  }

  private assertGoesOn(): void {
    if (this.isOver()) throw new AbortedError('The group chat has ended');
  }

  /** After every earlier message, also of a device whose clock is ahead. */
  private getReadyTime(): number {
    const shown = this.chat.latest.getView().messages.at(-1)?.createdAt ?? 0;
    const listed = getGroupById(this.groupId)?.lastMessageTime ?? 0;
    return Math.max(getServerTime(), shown + 1, listed + 1);
  }

  private show(messages: LocalMessage[]): void {
    this.coming = this.coming.filter((message) => !messages.includes(message));
    messages.forEach((message) => reveal(this.chat, message));
    if (!isGroupScreenActive(this.groupId)) addUnreadCount(this.groupId, messages.length);
    const last = messages.at(-1);
    if (last) showInList(this.groupId, last);
  }

  private remove(messages: LocalMessage[]): void {
    messages.forEach(({ id }) => comingIds.delete(id));
    deleteFromChat(this.chat.latest, toIds(messages));
  }

  private removeAll(): void {
    this.messages.forEach(({ id }) => comingIds.delete(id));
    removeLocalMessages(this.chat.latest, toIds(this.messages));
    // The server has forgotten a dismissed group, and of a cleared one what was said before that.
    const clearTime = getGroupById(this.groupId)?.clearMessagesTs;
    if (clearTime === undefined || clearTime === this.clearTimeBefore) return;
    const late = this.messages.filter(({ createdAt }) => createdAt > clearTime);
    if (late.length > 0) deleteFromChat(this.chat.latest, toIds(late));
  }
}
