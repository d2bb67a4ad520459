import { memoizeUntilSignOut } from '@/core/events';
import type { LocalMessage } from '@/model';
import type { ReplyStatus } from '../types';
import { deleteReplyExceptRedPackets } from './deleteReplyExceptRedPackets';
import {
  createGenerationGuardState,
  isGenerationSuppressed,
  suppressGenerationForUserMessage,
} from './generationGuard';
import { OpenChatScreens, type ChatScreenCallbacks } from './OpenChatScreens';
import { ReplyAttempt, type ReplyQuestion } from './ReplyAttempt';
import { ReplyDisplay } from './ReplyDisplay';

/**
 * The replies of a 1:1 chat that are being fetched or displayed. Replies continue while the chat is
 * closed.
 *
 * To fetch a reply, pass a function to `run`. The function calls `setQuestion` when it has read the
 * chat, `hide` before it stores the reply, and `display` afterwards. If the function fails, `run`
 * ends the attempt.
 */
export class ChatReplyManager {
  readonly screens = new OpenChatScreens();
  private readonly attempts = new Set<ReplyAttempt>();
  /** The replies that have arrived, even of ended attempts. Cleared when no attempt is left. */
  private readonly displays = new Map<ReplyAttempt, ReplyDisplay>();
  private readonly recallGuard = createGenerationGuardState();

  constructor(private readonly contactId: string) {}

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
      if (this.screens.isAnyOpen) return;
      // Stop showing the messages one by one. They are already stored, so all of them appear when
      // the chat is opened again.
      for (const [attempt, display] of this.displays) if (display.isRunning) this.finish(attempt);
    };
  }

  /**
   * Calls `work`, which fetches a reply. The role seems to be typing until `work` has ended and all
   * messages of the reply have appeared.
   */
  async run<Result>(work: (attempt: ReplyAttempt) => Promise<Result>): Promise<Result> {
    const attempt = new ReplyAttempt(this.contactId);
    this.attempts.add(attempt);
    this.screens.setStatus('streaming');
    try {
      return await work(attempt);
    } finally {
      this.finishUnlessDisplaying(attempt);
    }
  }

  /**
   * Records which message the attempt replies to. Cancels the attempt if the user has recalled the
   * message while the chat was being read.
   */
  setQuestion(attempt: ReplyAttempt, question: ReplyQuestion): void {
    attempt.question = question;
    if (question.isCancelledByRecall && this.isRecalled(question.id)) attempt.stop();
  }

  /** Hides the messages of a reply while they are being stored, until `display` shows them. */
  hide(attempt: ReplyAttempt, messages: readonly LocalMessage[]): void {
    this.displays.set(attempt, new ReplyDisplay(messages));
  }

  /**
   * Calls `show` for each message that `hide` has hidden. While the chat is open, there are delays
   * between the messages, as if the role were typing.
   */
  display(
    attempt: ReplyAttempt,
    show: (message: LocalMessage) => void,
    { hasTypingDelays = true } = {},
  ): void {
    const display = this.displays.get(attempt);
    if (hasTypingDelays && this.screens.isAnyOpen) {
      // If other replies are still appearing, wait for their last message. Otherwise, the messages
      // of these replies would be mixed.
      const startsAt = Math.max(...[...this.displays.values()].map(({ endsAt }) => endsAt));
      display?.start(show, startsAt, () => this.finish(attempt));
    } else {
      display?.showAll(show);
      this.finish(attempt);
    }
  }

  /** Ends an attempt, unless its messages are still appearing: then the last message ends it. */
  finishUnlessDisplaying(attempt: ReplyAttempt, status?: ReplyStatus): void {
    const isDisplaying = this.displays.get(attempt)?.isRunning && !attempt.cancelReason;
    if (!isDisplaying) this.finish(attempt, status);
  }

  /** Ends an attempt. Does nothing if the attempt has already ended. */
  private finish(attempt: ReplyAttempt, status: ReplyStatus = 'streamed'): void {
    this.displays.get(attempt)?.stop();
    const wasInProgress = this.attempts.delete(attempt);
    if (!wasInProgress || this.isReplying) return;
    this.displays.clear();
    this.screens.setStatus(status);
  }

  /**
   * Stops replies, so that their remaining messages never appear. Red packets (gifts of money)
   * belong to the user already, so the chat shows them immediately.
   */
  private stop(attempts: readonly ReplyAttempt[]): void {
    for (const attempt of attempts) {
      this.displays.get(attempt)?.showRedPackets();
      attempt.stop();
      this.finish(attempt);
    }
  }

  /** Stops all replies. Call this when the user clears the chat. */
  stopAll(): void {
    this.stop([...this.attempts]);
  }

  /**
   * Stops and deletes all other replies to the same question, except red packets. Also deletes
   * `knownReplies`, which existed already when the new reply was requested.
   */
  replaceEarlierReplies(
    attempt: ReplyAttempt,
    newMessages: readonly LocalMessage[],
    knownReplies: readonly LocalMessage[],
  ): void {
    const isEarlierReply = (other: ReplyAttempt) =>
      other !== attempt && other.question?.id === attempt.question?.id;
    const earlierReplies = [...this.displays.keys()].filter(isEarlierReply);
    // Keep messages that are also in the new reply. After a crash, the app may fetch the same reply
    // again, with the same message ids.
    const newIds = new Set(newMessages.map(({ id }) => id));
    const replaced = [...knownReplies, ...this.getDisplayedMessages(earlierReplies)].filter(
      ({ id }) => !newIds.has(id),
    );
    const replacedIds = new Set(replaced.map(({ id }) => id));
    const isShowingReplacedMessage = (other: ReplyAttempt) =>
      this.getDisplayedMessages([other]).some(({ id }) => replacedIds.has(id));
    const stopped = [...this.attempts].filter(
      (other) => isEarlierReply(other) || isShowingReplacedMessage(other),
    );
    this.stop(stopped);
    earlierReplies.forEach((other) => this.displays.delete(other));
    deleteReplyExceptRedPackets(this.contactId, replaced, this.screens);
  }

  /**
   * Stops all current and later replies to a message that the user has recalled before the role
   * read it. Deletes these replies and `knownReplies`, except red packets. Returns the deleted ids.
   */
  deleteRepliesTo(userMessageId: string, knownReplies: readonly LocalMessage[]): string[] {
    const attempts = [...this.attempts].filter(
      ({ question }) => question?.isCancelledByRecall && question.id === userMessageId,
    );
    const replies = [...this.getDisplayedMessages(attempts), ...knownReplies];
    this.stop(attempts);
    suppressGenerationForUserMessage(this.recallGuard, userMessageId);
    return deleteReplyExceptRedPackets(this.contactId, replies, this.screens);
  }

  /** Whether the user has recalled a message before the role read it. */
  isRecalled(userMessageId: string | undefined): boolean {
    return isGenerationSuppressed(this.recallGuard, userMessageId);
  }

  /**
   * Returns the messages of the attempts' replies. Leaves out replies that are still being stored,
   * because their attempts delete them.
   */
  private getDisplayedMessages(attempts: readonly ReplyAttempt[]): LocalMessage[] {
    return attempts.flatMap((attempt) => this.displays.get(attempt)?.displayedMessages ?? []);
  }
}

const getReplyManagersByChat = memoizeUntilSignOut(() => new Map<string, ChatReplyManager>());

/** Returns the `ChatReplyManager` of a chat. It stays the same until the user signs out. */
export function getActiveChatReplies(contactId: string): ChatReplyManager {
  const managers = getReplyManagersByChat();
  const manager = managers.get(contactId) ?? new ChatReplyManager(contactId);
  managers.set(contactId, manager);
  return manager;
}
