import { getSessionGeneration } from '@/core/events';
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

/** An open chat, as its replies see it. */
export interface ChatScreen extends ChatStateHandlers {
  showFailure: (failure: ReplyFailure) => void;
}

/** A reply under way. */
export interface ActiveRun {
  id: string;
  /** The message of the user that it answers. */
  questionId?: string;
  /** The same, if taking that message back ends the reply. */
  triggerId?: string;
}

interface Display {
  messages: LocalMessage[];
  show: (message: LocalMessage) => void;
  timers: ReturnType<typeof setTimeout>[];
}

/**
 * The replies under way in one 1:1 chat. They go on when the chat is closed, and find it again
 * when it is opened anew.
 */
export class ChatReplies {
  private readonly runs = new Map<string, ActiveRun>();
  /** Runs that came to nothing, and whose results are dropped. */
  private readonly stoppedRunIds = new Set<string>();
  /** The bubbles that each run has yet to show. */
  private readonly displays = new Map<string, Display>();
  /** What of each run no reading of the chat may show before its turn. */
  private readonly heldBack = new Map<string, LocalMessage[]>();
  /** What each run has said since the chat last rested. */
  private readonly answers = new Map<ActiveRun, LocalMessage[]>();
  private readonly screens = new Set<ChatScreen>();
  private readonly guard = createGenerationGuardState();
  private missedFailure: ReplyFailure | null = null;
  /** The user's transfers that the role has decided on, or is just deciding on. */
  readonly decidedTransferIds = new Set<string>();
  /** The time of the newest reply's last message. */
  lastTime = 0;
  /** When the last bubble that is to come will be there. */
  private restsAt = 0;

  get isAnswering(): boolean {
    return this.runs.size > 0;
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

  start(run: ActiveRun): void {
    this.runs.set(run.id, run);
    this.setStatus('streaming');
  }

  /** The messages are about to be stored, and show in their turn or when the run ends. */
  holdBack({ id }: ActiveRun, messages: LocalMessage[]): void {
    this.heldBack.set(id, messages);
    messages.forEach((message) => comingIds.add(message.id));
  }

  /** The chat rests when its last run ends. */
  finish(runId: string, status: ChatStatus = 'streamed'): void {
    this.displays.get(runId)?.timers.forEach(clearTimeout);
    this.displays.delete(runId);
    this.heldBack.get(runId)?.forEach(({ id }) => comingIds.delete(id));
    this.heldBack.delete(runId);
    if (this.displays.size === 0) this.restsAt = 0;
    if (!this.runs.delete(runId) || this.isAnswering) return;
    this.answers.clear();
    this.setStatus(status);
  }

  noteAnswer(run: ActiveRun, messages: LocalMessage[]): void {
    this.answers.set(run, messages);
  }

  /** Gives once what others have said to the same message while this run was under way. */
  takeOtherAnswers({ id, questionId }: ActiveRun): LocalMessage[] {
    const others = [...this.answers].filter(
      ([other]) => other.id !== id && other.questionId === questionId,
    );
    others.forEach(([other]) => this.answers.delete(other));
    return others.flatMap(([, messages]) => messages);
  }

  /** Whether nobody waits for this reply any more. */
  isStopped({ id, triggerId }: ActiveRun): boolean {
    return this.stoppedRunIds.has(id) || isGenerationSuppressed(this.guard, triggerId);
  }

  private stopAll(isMeant: (run: ActiveRun) => boolean): void {
    for (const run of [...this.runs.values()].filter(isMeant)) {
      const { messages = [], show } = this.displays.get(run.id) ?? {};
      const packets = messages.filter(
        (message) => comingIds.has(message.id) && isRedPacket(message),
      );
      packets.forEach((packet) => show?.(packet));
      this.stoppedRunIds.add(run.id);
      this.finish(run.id);
    }
  }

  /** Ends the replies that a newer one has taken the place of, with what they have yet to show. */
  stopReplaced(run: ActiveRun, replacedIds: readonly string[]): void {
    const showsReplaced = (runId: string) =>
      this.displays.get(runId)?.messages.some(({ id }) => replacedIds.includes(id)) ?? false;
    this.stopAll(
      ({ id, questionId }) => id !== run.id && (questionId === run.questionId || showsReplaced(id)),
    );
  }

  /**
   * The user has taken back a message that the role had not read. Gives the bubbles that were
   * still to come of the replies to it.
   */
  stopRepliesTo(userMessageId: string): LocalMessage[] {
    const runs = [...this.runs.values()].filter(({ triggerId }) => triggerId === userMessageId);
    const messages = runs.flatMap(({ id }) => this.displays.get(id)?.messages ?? []);
    this.stopAll((run) => runs.includes(run));
    suppressGenerationForUserMessage(this.guard, userMessageId);
    return messages;
  }

  /** Shows a run's messages one after another, as if they were typed. The last one ends the run. */
  display(runId: string, messages: LocalMessage[], show: (message: LocalMessage) => void): void {
    if (this.screens.size === 0) {
      this.displayAtOnce(runId, messages, show);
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

  isDisplaying(runId: string): boolean {
    return this.displays.has(runId);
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
