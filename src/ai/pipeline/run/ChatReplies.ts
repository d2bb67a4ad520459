import { createPerSession } from '@/core/events';
import type { LocalMessage } from '@/model';
import {
  createGenerationGuardState,
  isGenerationSuppressed,
  suppressGenerationForUserMessage,
} from './generationGuard';
import { comingIds } from '../delivery/comingIds';
import { isRedPacket } from '../delivery/isRedPacket';
import { calculateMessageDelays } from '../delivery/messageDelays';
import type { ChatStateHandlers, ChatStatus, MessagesUpdate } from '../types';
import type { ReplyFailure } from './replyFailure';

/** An open chat, as far as its replies change it. */
export interface ChatScreen extends ChatStateHandlers {
  showFailure: (failure: ReplyFailure) => void;
}

/** A reply that is being fetched or displayed. */
export interface ActiveRun {
  id: string;
  /** The user's message that the reply answers. */
  questionId?: string;
  /** The same message, if recalling it cancels the reply. */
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
  private readonly heldBack = new Map<string, LocalMessage[]>();
  /** What each run has replied since the last time when no run was active. */
  private readonly answers = new Map<ActiveRun, LocalMessage[]>();
  private readonly screens = new Set<ChatScreen>();
  private readonly guard = createGenerationGuardState();
  /** A failure that no screen has shown, because the chat was closed. */
  private missedFailure: ReplyFailure | null = null;
  /** The user's transfers that the role has decided on, or is deciding on now. */
  readonly decidedTransferIds = new Set<string>();
  /** The time of the newest reply's last message. */
  lastTime = 0;
  /** When the last message of all displays will have appeared. */
  private displayEndsAt = 0;

  get isAnswering(): boolean {
    return this.runs.size > 0;
  }

  /** Returns the time of the chat's newest message, which may come from a device whose clock is ahead. */
  getLastTime(messages: readonly LocalMessage[]): number {
    return Math.max(this.lastTime, messages.at(-1)?.createdAt ?? 0);
  }

  /** Updates a screen until the returned function is called. */
  open(screen: ChatScreen): () => void {
    this.screens.add(screen);
    if (this.isAnswering) screen.setStatus('streaming');
    if (this.missedFailure) screen.showFailure(this.missedFailure);
    this.missedFailure = null;
    return () => {
      this.screens.delete(screen);
      if (this.isAnswering) screen.setStatus('streamed');
      // All messages are stored, so the chat has them when it is opened again.
      if (this.screens.size === 0) this.skipDisplays();
    };
  }

  start(run: ActiveRun): void {
    this.runs.set(run.id, run);
    this.setStatus('streaming');
  }

  /** Hides messages that are about to be stored, until they are displayed or the run ends. */
  holdBack({ id }: ActiveRun, messages: LocalMessage[]): void {
    this.heldBack.set(id, messages);
    messages.forEach((message) => comingIds.add(message.id));
  }

  /** Ends a run and its display. The status is that of the chat if no other run is active. */
  finish(runId: string, status: ChatStatus = 'streamed'): void {
    this.displays.get(runId)?.timers.forEach(clearTimeout);
    this.displays.delete(runId);
    this.heldBack.get(runId)?.forEach(({ id }) => comingIds.delete(id));
    this.heldBack.delete(runId);
    if (this.displays.size === 0) this.displayEndsAt = 0;
    if (!this.runs.delete(runId) || this.isAnswering) return;
    this.answers.clear();
    this.setStatus(status);
  }

  /** Ends a run that has nothing left to display. Otherwise its last message ends the run. */
  finishUnlessDisplaying(runId: string, status?: ChatStatus): void {
    if (!this.displays.has(runId)) this.finish(runId, status);
  }

  recordAnswer(run: ActiveRun, messages: LocalMessage[]): void {
    this.answers.set(run, messages);
  }

  /** Returns, only once, what other runs have replied to the same question during this run. */
  takeOtherAnswers({ id, questionId }: ActiveRun): LocalMessage[] {
    const others = [...this.answers].filter(
      ([other]) => other.id !== id && other.questionId === questionId,
    );
    others.forEach(([other]) => this.answers.delete(other));
    return others.flatMap(([, messages]) => messages);
  }

  /** Whether the results of a run must be dropped. */
  isStopped({ id, triggerId }: ActiveRun): boolean {
    return this.stoppedRunIds.has(id) || isGenerationSuppressed(this.guard, triggerId);
  }

  /** Stops runs. Red packets are the user's already, so those still to appear do so now. */
  private stopAll(runs: readonly ActiveRun[]): void {
    for (const { id } of runs) {
      const display = this.displays.get(id);
      const packets = display?.messages.filter(
        (message) => comingIds.has(message.id) && isRedPacket(message),
      );
      packets?.forEach((packet) => display?.show(packet));
      this.stoppedRunIds.add(id);
      this.finish(id);
    }
  }

  /** Stops all runs that a newer run replaces: those with its question, or with replaced messages. */
  stopReplaced(run: ActiveRun, replacedIds: readonly string[]): void {
    const showsReplaced = (runId: string) =>
      this.displays.get(runId)?.messages.some(({ id }) => replacedIds.includes(id)) ?? false;
    const replaced = [...this.runs.values()].filter(
      ({ id, questionId }) => id !== run.id && (questionId === run.questionId || showsReplaced(id)),
    );
    this.stopAll(replaced);
  }

  /**
   * Stops all replies to a message that the user has recalled before the role read it. Returns the
   * messages that they were displaying.
   */
  stopRepliesTo(userMessageId: string): LocalMessage[] {
    const runs = [...this.runs.values()].filter(({ triggerId }) => triggerId === userMessageId);
    const messages = runs.flatMap(({ id }) => this.displays.get(id)?.messages ?? []);
    this.stopAll(runs);
    suppressGenerationForUserMessage(this.guard, userMessageId);
    return messages;
  }

  /** Shows a run's messages one after another, as if the role typed them. The last one ends the run. */
  display(runId: string, messages: LocalMessage[], show: (message: LocalMessage) => void): void {
    if (this.screens.size === 0) {
      this.displayAtOnce(runId, messages, show);
      return;
    }
    // The messages follow those of other runs that are still appearing, as they do in the database.
    const wait = Math.max(0, this.displayEndsAt - Date.now());
    const before = wait ? messages.slice(0, 1) : [];
    const delays = calculateMessageDelays([...before, ...messages])
      .slice(before.length)
      .map((delay) => wait + delay);
    this.displayEndsAt = Date.now() + (delays.at(-1) ?? 0);

    const showAt = (position: number) => () => {
      show(messages[position]!);
      if (position === messages.length - 1) this.finish(runId);
    };
    const timers = messages.map((_, position) => setTimeout(showAt(position), delays[position]));
    this.displays.set(runId, { messages, show, timers });
  }

  displayAtOnce(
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

  append(message: LocalMessage): void {
    comingIds.delete(message.id);
    for (const screen of this.screens) screen.showMessage(message);
  }

  replace(changed: LocalMessage): void {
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

  /** Shows a failure, if need be when the chat is next opened. */
  fail(failure: ReplyFailure): void {
    if (this.screens.size === 0) this.missedFailure = failure;
    for (const screen of this.screens) screen.showFailure(failure);
  }

  private setStatus(status: ChatStatus): void {
    for (const screen of this.screens) screen.setStatus(status);
  }
}

const getChats = createPerSession(() => new Map<string, ChatReplies>());

/** Returns the replies of a chat: the same object until the session ends. */
export function getChatReplies(contactId: string): ChatReplies {
  const chats = getChats();
  const chat = chats.get(contactId) ?? new ChatReplies();
  chats.set(contactId, chat);
  return chat;
}
