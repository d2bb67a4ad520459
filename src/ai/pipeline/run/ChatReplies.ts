import { getSessionGeneration } from '@/core/events';
import type { LocalMessage } from '@/model';
import { calculateMessageDelays } from '../delivery/messageDelays';
import type { ChatStateHandlers, ChatStatus, MessagesUpdate } from '../types';
import type { ReplyFailure } from './replyFailure';

/** An open chat, as its replies see it. */
export interface ChatScreen extends ChatStateHandlers {
  showFailure: (failure: ReplyFailure) => void;
}

interface Display {
  messages: LocalMessage[];
  timers: ReturnType<typeof setTimeout>[];
}

/**
 * The replies under way in one 1:1 chat. They go on when the chat is closed, and find it again
 * when it is opened anew.
 */
export class ChatReplies {
  private readonly activeRunIds = new Set<string>();
  /** The bubbles that each run has yet to show. */
  private readonly displays = new Map<string, Display>();
  private readonly screens = new Set<ChatScreen>();
  private missedFailure: ReplyFailure | null = null;
  /** The time of the newest reply's last message. */
  lastTime = 0;
  /** When the last bubble that is to come will be there. */
  private restsAt = 0;

  get isAnswering(): boolean {
    return this.activeRunIds.size > 0;
  }

  /** Lets a screen take part until the returned function is called. */
  open(screen: ChatScreen): () => void {
    this.screens.add(screen);
    if (this.isAnswering) screen.setStatus('streaming');
    if (this.missedFailure) screen.showFailure(this.missedFailure);
    this.missedFailure = null;
    return () => {
      this.screens.delete(screen);
      if (this.isAnswering) screen.setStatus('streamed');
      // What was to be shown is stored, so that the chat has it when it is opened again.
      if (this.screens.size === 0) this.skipDisplays();
    };
  }

  start(runId: string): void {
    this.activeRunIds.add(runId);
    this.setStatus('streaming');
  }

  /** The chat rests when its last run ends. */
  finish(runId: string, status: ChatStatus = 'streamed'): void {
    this.displays.get(runId)?.timers.forEach(clearTimeout);
    this.displays.delete(runId);
    if (this.activeRunIds.delete(runId) && !this.isAnswering) this.setStatus(status);
  }

  /** Shows a run's messages one after another, as if they were typed. The last one ends the run. */
  display(runId: string, messages: LocalMessage[], show: (message: LocalMessage) => void): void {
    if (this.screens.size === 0) {
      messages.forEach(show);
      this.finish(runId);
      return;
    }
    // A reply that comes while another one is being shown follows it, as it does in the store.
    const wait = Math.max(0, this.restsAt - Date.now());
    const before = wait ? messages.slice(0, 1) : [];
    const delays = calculateMessageDelays([...before, ...messages])
      .slice(before.length)
      .map((delay) => wait + delay);
    this.restsAt = Date.now() + (delays.at(-1) ?? 0);
    const showAt = (position: number) => () => {
      show(messages[position]!);
      if (position === messages.length - 1) this.finish(runId);
    };
    const timers = messages.map((_, position) => setTimeout(showAt(position), delays[position]));
    this.displays.set(runId, { messages, timers });
  }

  isDisplaying(runId: string): boolean {
    return this.displays.has(runId);
  }

  /** Ends the runs that have any of these messages still to show. */
  stopShowing(messageIds: string[]): void {
    for (const [runId, { messages }] of [...this.displays]) {
      if (messages.some(({ id }) => messageIds.includes(id))) this.finish(runId);
    }
  }

  private skipDisplays(): void {
    this.restsAt = 0;
    for (const runId of [...this.displays.keys()]) this.finish(runId);
  }

  /** A chat that was opened meanwhile may have read the message from the store already. */
  append(message: LocalMessage): void {
    this.setMessages((shown) =>
      shown.some(({ id }) => id === message.id) ? shown : [...shown, message],
    );
  }

  readonly setMessages = (update: MessagesUpdate): void => {
    for (const screen of this.screens) screen.setMessages(update);
  };

  markRead(): void {
    for (const screen of this.screens) screen.setUnreadMessageIds([]);
  }

  fail(failure: ReplyFailure): void {
    if (this.screens.size === 0) this.missedFailure = failure;
    for (const screen of this.screens) screen.showFailure(failure);
  }

  private setStatus(status: ChatStatus): void {
    for (const screen of this.screens) screen.setStatus(status);
  }
}

let chats = new Map<string, ChatReplies>();
let session = getSessionGeneration();

/** The same for everyone who asks, as long as the session lasts. */
export function getChatReplies(contactId: string): ChatReplies {
  if (session !== getSessionGeneration()) {
    chats = new Map();
    session = getSessionGeneration();
  }
  const chat = chats.get(contactId) ?? new ChatReplies();
  chats.set(contactId, chat);
  return chat;
}
