import { createPerSession } from '@/core/events';
import type { LocalMessage } from '@/model';
import {
  createGenerationGuardState,
  isGenerationSuppressed,
  suppressGenerationForUserMessage,
} from './generationGuard';
import { undisplayedMessageIds } from '../delivery/undisplayedMessageIds';
import { isRedPacket } from '../delivery/isRedPacket';
import { calculateMessageDelays } from '../delivery/messageDelays';
import type { ChatStateHandlers, ChatStatus, MessagesUpdate } from '../types';
import type { ReplyFailure } from './replyFailure';

/** An open chat screen, which shows the replies. */
export interface ChatScreen extends ChatStateHandlers {
  showFailure: (failure: ReplyFailure) => void;
}

/** A reply that is being fetched or displayed. */
export interface ActiveRun {
  id: string;
  /** Id of the user's message that the reply answers. */
  questionId?: string;
  /** Id of the same message, if recalling it cancels the reply. */
  triggerId?: string;
}

/** The messages of a reply that appear one after another. */
interface Display {
  messages: LocalMessage[];
  show: (message: LocalMessage) => void;
  timers: ReturnType<typeof setTimeout>[];
}

/**
 * The active replies of one 1:1 chat, and the screens that show them. Replies continue when the
 * chat is closed, and reach the screen that opens it again.
 */
export class ChatReplies {
  /** The active runs, by id. The chat shows that the role is typing while there are any. */
  private readonly runs = new Map<string, ActiveRun>();
  /** Ids of runs whose results must be dropped. */
  private readonly stoppedRunIds = new Set<string>();
  /** The messages that each run is displaying, by the run's id. */
  private readonly displays = new Map<string, Display>();
  /** Stored messages that no screen may read from the database yet, by the id of their run. */
  private readonly hiddenMessages = new Map<string, LocalMessage[]>();
  /** The messages of each completed reply, until no run is active any more. */
  private readonly recentReplies = new Map<ActiveRun, LocalMessage[]>();
  private readonly screens = new Set<ChatScreen>();
  private readonly recallGuard = createGenerationGuardState();
  /** A failure that no screen has shown, because the chat was closed. */
  private missedFailure: ReplyFailure | null = null;
  /** The user's transfers that the role has decided on, or is deciding on now. */
  readonly decidedTransferIds = new Set<string>();
  /** The time of the newest reply's last message. */
  lastMessageTime = 0;
  /** When the last message of all displays will have appeared. */
  private displayEndsAt = 0;

  get isReplying(): boolean {
    return this.runs.size > 0;
  }

  /**
   * Returns the time of the chat's newest message. It can be in the future, if the message comes
   * from a device whose clock is ahead. New messages need a later time.
   */
  getLastMessageTime(messages: readonly LocalMessage[]): number {
    return Math.max(this.lastMessageTime, messages.at(-1)?.createdAt ?? 0);
  }

  /** Keeps a screen up to date until the returned function is called. */
  open(screen: ChatScreen): () => void {
    this.screens.add(screen);
    if (this.isReplying) screen.setStatus('streaming');
    if (this.missedFailure) screen.showFailure(this.missedFailure);
    this.missedFailure = null;
    return () => {
      this.screens.delete(screen);
      if (this.isReplying) screen.setStatus('streamed');
      // All messages are stored, so the chat reads them from the database when it is opened again.
      if (this.screens.size === 0) this.skipDisplays();
    };
  }

  start(run: ActiveRun): void {
    this.runs.set(run.id, run);
    this.setStatus('streaming');
  }

  /** Hides messages that are about to be stored, until they are displayed or the run ends. */
  hideUntilDisplayed({ id }: ActiveRun, messages: LocalMessage[]): void {
    this.hiddenMessages.set(id, messages);
    messages.forEach((message) => undisplayedMessageIds.add(message.id));
  }

  /** Ends a run and its display. If no other run is active, the chat gets the given status. */
  finish(runId: string, status: ChatStatus = 'streamed'): void {
    this.displays.get(runId)?.timers.forEach(clearTimeout);
    this.displays.delete(runId);
    this.hiddenMessages.get(runId)?.forEach(({ id }) => undisplayedMessageIds.delete(id));
    this.hiddenMessages.delete(runId);
    if (this.displays.size === 0) this.displayEndsAt = 0;
    if (!this.runs.delete(runId) || this.isReplying) return;
    this.recentReplies.clear();
    this.setStatus(status);
  }

  /** Ends a run that has nothing left to display. Otherwise its last message ends the run. */
  finishUnlessDisplaying(runId: string, status?: ChatStatus): void {
    if (!this.displays.has(runId)) this.finish(runId, status);
  }

  recordReply(run: ActiveRun, messages: LocalMessage[]): void {
    this.recentReplies.set(run, messages);
  }

  /** Returns, only once, what other runs have replied to the same question during this run. */
  takeOtherReplies({ id, questionId }: ActiveRun): LocalMessage[] {
    const others = [...this.recentReplies].filter(
      ([other]) => other.id !== id && other.questionId === questionId,
    );
    others.forEach(([other]) => this.recentReplies.delete(other));
    return others.flatMap(([, messages]) => messages);
  }

  /** Whether the results of a run must be dropped. */
  isStopped({ id, triggerId }: ActiveRun): boolean {
    return this.stoppedRunIds.has(id) || isGenerationSuppressed(this.recallGuard, triggerId);
  }

  /** Stops all replies, because the user clears the chat. */
  stopAll(): void {
    this.stop([...this.runs.values()]);
  }

  /**
   * Stops runs. Their results are dropped, except for red packets, which belong to the user
   * already: the stored ones appear now instead of in their turn.
   */
  private stop(runs: readonly ActiveRun[]): void {
    for (const { id } of runs) {
      const display = this.displays.get(id);
      const hiddenPackets = display?.messages.filter(
        (message) => undisplayedMessageIds.has(message.id) && isRedPacket(message),
      );
      hiddenPackets?.forEach((packet) => display?.show(packet));
      this.stoppedRunIds.add(id);
      this.finish(id);
    }
  }

  /**
   * Stops all runs that a newer run replaces: those that answer the same question, and those that
   * are displaying any of the replaced messages.
   */
  stopReplaced(run: ActiveRun, replacedIds: readonly string[]): void {
    const showsReplaced = (runId: string) =>
      this.displays.get(runId)?.messages.some(({ id }) => replacedIds.includes(id)) ?? false;
    const replaced = [...this.runs.values()].filter(
      ({ id, questionId }) => id !== run.id && (questionId === run.questionId || showsReplaced(id)),
    );
    this.stop(replaced);
  }

  /**
   * Stops all replies to a message that the user has recalled before the role read it. Returns the
   * messages that they were displaying.
   */
  stopRepliesTo(userMessageId: string): LocalMessage[] {
    const runs = [...this.runs.values()].filter(({ triggerId }) => triggerId === userMessageId);
    const messages = runs.flatMap(({ id }) => this.displays.get(id)?.messages ?? []);
    this.stop(runs);
    suppressGenerationForUserMessage(this.recallGuard, userMessageId);
    return messages;
  }

  /**
   * Shows a run's messages one after another, as if the role typed them. The last one ends the run.
   */
  display(runId: string, messages: LocalMessage[], show: (message: LocalMessage) => void): void {
    if (this.screens.size === 0) {
      this.displayImmediately(runId, messages, show);
      return;
    }
    // Messages of other replies may still be appearing. These messages follow them, in the order of
    // the database.
    const wait = Math.max(0, this.displayEndsAt - Date.now());
    // Only the first message of all has no typing time, so put another one before these if they
    // follow.
    const previous = wait > 0 ? messages.slice(0, 1) : [];
    const delays = calculateMessageDelays([...previous, ...messages])
      .slice(previous.length)
      .map((delay) => wait + delay);
    this.displayEndsAt = Date.now() + (delays.at(-1) ?? 0);

    const showAt = (position: number) => () => {
      show(messages[position]!);
      if (position === messages.length - 1) this.finish(runId);
    };
    const timers = messages.map((_, position) => setTimeout(showAt(position), delays[position]));
    this.displays.set(runId, { messages, show, timers });
  }

  displayImmediately(
    runId: string,
    messages: LocalMessage[],
    show: (message: LocalMessage) => void,
  ): void {
    messages.forEach(show);
    this.finish(runId);
  }

  private skipDisplays(): void {
    for (const runId of [...this.displays.keys()]) this.finish(runId);
  }

  showMessage(message: LocalMessage): void {
    undisplayedMessageIds.delete(message.id);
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
    if (this.screens.size === 0) this.missedFailure = failure;
    for (const screen of this.screens) screen.showFailure(failure);
  }

  private setStatus(status: ChatStatus): void {
    for (const screen of this.screens) screen.setStatus(status);
  }
}

const getRepliesByChat = createPerSession(() => new Map<string, ChatReplies>());

/**
 * Returns the active replies of a chat. Until the session ends, each call returns the same object.
 */
export function getChatReplies(contactId: string): ChatReplies {
  const chats = getRepliesByChat();
  const chat = chats.get(contactId) ?? new ChatReplies();
  chats.set(contactId, chat);
  return chat;
}
