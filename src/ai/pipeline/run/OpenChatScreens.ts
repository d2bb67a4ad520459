import type { LocalMessage } from '@/model';
import type { ChatScreenStateSetters, MessagesUpdate, ReplyStatus } from '../types';
import type { ReplyFailure } from './replyFailure';

/** Callbacks through which an open chat screen shows the replies. */
export interface ChatScreenCallbacks extends ChatScreenStateSetters {
  showFailure: (failure: ReplyFailure) => void;
}

/** Shows the state of a chat's replies on all open screens of the chat. */
export class OpenChatScreens {
  private readonly screens = new Set<ChatScreenCallbacks>();
  /** A failure that has not been shown yet, because the chat was closed. */
  private missedFailure: ReplyFailure | undefined;

  get isAnyOpen(): boolean {
    return this.screens.size > 0;
  }

  add(screen: ChatScreenCallbacks): void {
    this.screens.add(screen);
    if (this.missedFailure) screen.showFailure(this.missedFailure);
    this.missedFailure = undefined;
  }

  remove(screen: ChatScreenCallbacks): void {
    this.screens.delete(screen);
  }

  setStatus(status: ReplyStatus): void {
    for (const screen of this.screens) screen.setStatus(status);
  }

  showMessage(message: LocalMessage): void {
    for (const screen of this.screens) screen.showMessage(message);
  }

  replaceMessage(changed: LocalMessage): void {
    this.setMessages((shown) =>
      shown.map((message) => (message.id === changed.id ? changed : message)),
    );
  }

  readonly setMessages = (update: MessagesUpdate): void => {
    for (const screen of this.screens) screen.setMessages(update);
  };

  markRead(): void {
    for (const screen of this.screens) screen.setUnreadMessageIds([]);
  }

  /** Shows a failure. If the chat is closed, shows it when the chat is next opened. */
  showFailure(failure: ReplyFailure): void {
    if (!this.isAnyOpen) this.missedFailure = failure;
    for (const screen of this.screens) screen.showFailure(failure);
  }
}
