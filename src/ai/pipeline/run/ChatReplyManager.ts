import { memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isRedPacket } from '../delivery/isRedPacket';
import { undisplayedMessageIds } from '../delivery/undisplayedMessageIds';
import { removeDuplicateMessages } from '../messageUtils';
import type { ReplyStatus } from '../types';
import {
  createGenerationGuardState,
  isGenerationSuppressed,
  suppressGenerationForUserMessage,
} from './generationGuard';
import { OpenChatScreens, type ChatScreenCallbacks } from './OpenChatScreens';
import { ReplyDisplayQueue } from './ReplyDisplayQueue';

/** An attempt to fetch and display a reply. */
export interface StoppableAttempt {
  readonly id: string;
  /** Id of the user's last message before the reply. */
  readonly questionId?: string;
  /**
   * Id of the message whose recall cancels the reply. The same as `questionId`, but undefined if the
   * role reacts to an event.
   */
  readonly triggerId?: string;
  /** Makes the attempt drop its reply. */
  stop: () => void;
}

/**
 * The replies of a 1:1 chat that are being fetched or displayed. Replies continue while the chat is
 * closed.
 *
 * For each reply, call `start`, `storeWithoutShowing` and `display`, in this order. If an attempt
 * to get a reply ends before `display`, call `finish`.
 */
export class ChatReplyManager {
  readonly screens = new OpenChatScreens();
  /** The attempts in progress, by id. */
  private readonly attempts = new Map<string, StoppableAttempt>();
  private readonly displays = new ReplyDisplayQueue();
  /** The messages of recent replies, by attempt. Cleared when no attempt is in progress. */
  private readonly recentReplies = new Map<StoppableAttempt, readonly LocalMessage[]>();
  private readonly recallGuard = createGenerationGuardState();

  get isReplying(): boolean {
    return this.attempts.size > 0;
  }

  /** Registers a chat screen. Call the returned function when the screen closes. */
  open(screen: ChatScreenCallbacks): () => void {
    if (this.isReplying) screen.setStatus('streaming');
    this.screens.add(screen);
    return () => {
      this.screens.remove(screen);
      if (this.isReplying) screen.setStatus('streamed');
      // When the last screen closes, stop showing the messages one by one. They are already stored,
      // so all of them appear when the chat is opened again.
      if (!this.screens.isAnyOpen) this.displays.attemptIds.forEach((id) => this.finish(id));
    };
  }

  start(attempt: StoppableAttempt): void {
    this.attempts.set(attempt.id, attempt);
    this.screens.setStatus('streaming');
  }

  /**
   * Calls `store`, which stores the messages of a reply. The chat hides the stored messages until
   * `display` shows them or the attempt ends.
   */
  storeWithoutShowing<Result>(
    { id }: StoppableAttempt,
    messages: readonly LocalMessage[],
    store: () => Promise<Result>,
  ): Promise<Result> {
    this.displays.hide(id, messages);
    return store();
  }

  /**
   * Calls `show` for each message of a reply, and then ends the attempt. While the chat is open,
   * there are delays between the messages, as if the role were typing.
   */
  display(
    attempt: StoppableAttempt,
    messages: readonly LocalMessage[],
    show: (message: LocalMessage) => void,
    { hasTypingDelays = true } = {},
  ): void {
    this.recentReplies.set(attempt, messages);
    const end = () => this.finish(attempt.id);
    if (hasTypingDelays && this.screens.isAnyOpen) {
      this.displays.start(attempt.id, messages, show, end);
    } else {
      messages.forEach(show);
      end();
    }
  }

  /**
   * Ends an attempt, and cancels the timers of messages that have not appeared yet. Does nothing if
   * the attempt has already ended.
   */
  finish(attemptId: string, status: ReplyStatus = 'streamed'): void {
    this.displays.stop(attemptId);
    const wasInProgress = this.attempts.delete(attemptId);
    if (!wasInProgress || this.isReplying) return;
    this.recentReplies.clear();
    this.screens.setStatus(status);
  }

  /** Like `finish`, but if the messages are being displayed, the attempt ends after the last one. */
  finishUnlessDisplaying(attemptId: string, status?: ReplyStatus): void {
    if (!this.displays.get(attemptId)) this.finish(attemptId, status);
  }

  /** Stops all replies. Call this when the user clears the chat. */
  stopAll(): void {
    this.stop([...this.attempts.values()]);
  }

  /**
   * Stops attempts, so that their remaining messages never appear. Red packets (gifts of money)
   * belong to the user already, so the chat shows them immediately.
   */
  private stop(attempts: readonly StoppableAttempt[]): void {
    for (const attempt of attempts) {
      const display = this.displays.get(attempt.id);
      const hiddenRedPackets = display?.messages.filter(
        (message) => undisplayedMessageIds.has(message.id) && isRedPacket(message),
      );
      hiddenRedPackets?.forEach((message) => display?.show(message));
      attempt.stop();
      this.finish(attempt.id);
    }
  }

  /**
   * Stops all other replies to the same message of the user, including replies that are still being
   * fetched. The caller must pass the returned messages to `deleteReplyExceptRedPackets`.
   *
   * @param knownMessages The replaced messages that existed when the new reply was requested.
   */
  stopEarlierReplies(
    attempt: StoppableAttempt,
    newMessages: readonly LocalMessage[],
    knownMessages: readonly LocalMessage[],
  ): LocalMessage[] {
    const isEarlierReply = ({ id, questionId }: StoppableAttempt) =>
      id !== attempt.id && questionId === attempt.questionId;
    const earlierReplies = [...this.recentReplies].filter(([other]) => isEarlierReply(other));
    earlierReplies.forEach(([other]) => this.recentReplies.delete(other));

    // After a crash, the app may fetch the same reply again, with the same message ids. These
    // messages are not replaced, so the caller must not delete them.
    const newIds = new Set(newMessages.map(({ id }) => id));
    const replaced = removeDuplicateMessages([
      ...knownMessages,
      ...earlierReplies.flatMap(([, messages]) => messages),
    ]).filter(({ id }) => !newIds.has(id));

    const replacedIds = new Set(replaced.map(({ id }) => id));
    const isShowingReplacedMessage = ({ id }: StoppableAttempt) =>
      id !== attempt.id &&
      this.displays.get(id)?.messages.some((message) => replacedIds.has(message.id));
    this.stop(
      [...this.attempts.values()].filter(
        (other) => isEarlierReply(other) || isShowingReplacedMessage(other),
      ),
    );
    return replaced;
  }

  /**
   * Stops all current and later replies to a message that the user has recalled before the role
   * read it. The caller must pass the returned messages to `deleteReplyExceptRedPackets`.
   */
  stopRepliesTo(userMessageId: string): LocalMessage[] {
    const attempts = [...this.attempts.values()].filter(
      ({ triggerId }) => triggerId === userMessageId,
    );
    const messages = attempts.flatMap(({ id }) => this.displays.get(id)?.messages ?? []);
    this.stop(attempts);
    suppressGenerationForUserMessage(this.recallGuard, userMessageId);
    return messages;
  }

  /** Whether the user has recalled a message before the role read it. */
  isRecalled(userMessageId: string | undefined): boolean {
    return isGenerationSuppressed(this.recallGuard, userMessageId);
  }
}

const getReplyManagersByChat = memoizeUntilSignOut(() => new Map<string, ChatReplyManager>());

/** Returns the `ChatReplyManager` of a chat. It stays the same until the user signs out. */
export function getActiveChatReplies(contactId: string): ChatReplyManager {
  const managers = getReplyManagersByChat();
  const manager = managers.get(contactId) ?? new ChatReplyManager();
  managers.set(contactId, manager);
  return manager;
}
