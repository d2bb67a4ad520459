import { memoizeUntilSignOut } from '@/core/events';
import type { Contact, LocalMessage } from '@/model';
import {
  transformActionsForUiMessages,
  type VoiceSetupHintPlacement,
} from '../../reply/uiMessages';
import {
  createGenerationGuardState,
  isGenerationSuppressed,
  suppressGenerationForUserMessage,
} from './generationGuard';
import type { ActionWithMessageId } from '../delivery/replyMessageIds';
import { undisplayedMessageIds } from '../delivery/undisplayedMessageIds';
import { isRedPacket } from '../delivery/isRedPacket';
import type { ChatScreenStateSetters, MessagesUpdate, ReplyStatus } from '../types';
import { ReplyDisplayQueue } from './ReplyDisplayQueue';
import type { ReplyFailure } from './replyFailure';

/** Callbacks through which an open chat screen shows the replies. */
export interface ChatScreenCallbacks extends ChatScreenStateSetters {
  showFailure: (failure: ReplyFailure) => void;
}

/** Identifies an attempt to get a reply. The attempt includes the display of the reply. */
export interface ReplyAttemptIds {
  readonly id: string;
  /** Id of the user's last message before the reply. */
  readonly questionId?: string;
  /**
   * Id of the message whose recall cancels the reply. The same as `questionId`, but undefined if the
   * role reacts to an event.
   */
  readonly triggerId?: string;
}

/**
 * The active replies of a 1:1 chat, and the screens that show the chat. Replies continue while the
 * chat is closed, and are shown when the chat is opened again.
 */
export class ChatReplyManager {
  /**
   * The attempts to get a reply that are in progress, by id. The chat shows the typing indicator
   * until this map is empty.
   */
  private readonly attempts = new Map<string, ReplyAttemptIds>();
  /**
   * Ids of stopped attempts, whose replies must be dropped. Attempts are stopped, for example, when
   * the user clears the chat.
   */
  private readonly stoppedAttemptIds = new Set<string>();
  private readonly displays = new ReplyDisplayQueue();
  /**
   * Stored messages that the chat does not show yet, because the messages of a reply appear one after
   * the other. When a screen reads the database, it must leave these messages out. The keys are the
   * ids of the attempts to get a reply.
   */
  private readonly hiddenMessages = new Map<string, LocalMessage[]>();
  /**
   * The messages of recent replies, by the attempt that has fetched the reply. If another reply to
   * the same message arrives, the messages of the old reply are deleted (`stopEarlierReplies`).
   */
  private readonly recentReplies = new Map<ReplyAttemptIds, LocalMessage[]>();
  private readonly screens = new Set<ChatScreenCallbacks>();
  private readonly recallGuard = createGenerationGuardState();
  /** A failure that has not been shown yet, because the chat was closed. */
  private missedFailure: ReplyFailure | null = null;
  /**
   * Ids of the user's transfers that the role has accepted or refused, or about which the role is
   * still deciding.
   */
  private readonly reservedTransferIds = new Set<string>();
  /** The time of the last message that `createMessages` has created. */
  private lastMessageTime = 0;

  get isReplying(): boolean {
    return this.attempts.size > 0;
  }

  /**
   * Creates the role's messages from the actions of a reply, without storing or showing them. They
   * get later times than all earlier messages, so that the order is correct even if the clock of
   * another device is ahead.
   */
  createMessages(
    contact: Contact,
    actions: readonly ActionWithMessageId[],
    earlierMessages: readonly LocalMessage[],
    voiceGuide?: VoiceSetupHintPlacement,
  ): LocalMessage[] {
    const blockedWhenSent = contact.blockedByUser ?? false;
    const lastTime = Math.max(this.lastMessageTime, earlierMessages.at(-1)?.createdAt ?? 0);
    const messages = transformActionsForUiMessages(blockedWhenSent, actions, voiceGuide, lastTime);
    this.lastMessageTime = messages.at(-1)?.createdAt ?? this.lastMessageTime;
    return messages;
  }

  /**
   * Registers a chat screen, which then shows the state of the replies. Call the returned function
   * when the screen closes.
   */
  open(screen: ChatScreenCallbacks): () => void {
    this.screens.add(screen);
    if (this.isReplying) screen.setStatus('streaming');
    if (this.missedFailure) screen.showFailure(this.missedFailure);
    this.missedFailure = null;
    return () => {
      this.screens.delete(screen);
      if (this.isReplying) screen.setStatus('streamed');
      // When the last screen closes, stop showing the messages one by one. They are stored, so all
      // messages appear when the chat is opened again.
      if (this.screens.size === 0)
        this.displays.attemptIds.forEach((attemptId) => this.finish(attemptId));
    };
  }

  /**
   * Registers an attempt to get a reply, and shows that the role is typing. Call `finish` at the
   * end of every attempt.
   */
  start(attempt: ReplyAttemptIds): void {
    this.attempts.set(attempt.id, attempt);
    this.setStatus('streaming');
  }

  /**
   * Calls `store`, which stores the messages of a new reply. The chat hides the messages until
   * `display` shows them one by one. Otherwise, they would all appear at once.
   */
  storeWithoutShowing<Result>(
    { id }: ReplyAttemptIds,
    messages: LocalMessage[],
    store: () => Promise<Result>,
  ): Promise<Result> {
    this.hiddenMessages.set(id, messages);
    messages.forEach((message) => undisplayedMessageIds.add(message.id));
    return store();
  }

  /**
   * Ends an attempt to get a reply, and stops the display of its messages. Messages that are still
   * hidden appear when a screen next reads the database. If no other attempt is in progress, the
   * chat gets the given status.
   */
  finish(attemptId: string, status: ReplyStatus = 'streamed'): void {
    this.displays.stop(attemptId);
    this.hiddenMessages.get(attemptId)?.forEach(({ id }) => undisplayedMessageIds.delete(id));
    this.hiddenMessages.delete(attemptId);
    if (!this.attempts.delete(attemptId) || this.isReplying) return;
    this.recentReplies.clear();
    this.setStatus(status);
  }

  /**
   * Ends an attempt to get a reply. If the messages of the reply are still appearing one by one,
   * the attempt ends after the last message instead.
   */
  finishUnlessDisplaying(attemptId: string, status?: ReplyStatus): void {
    if (!this.displays.get(attemptId)) this.finish(attemptId, status);
  }

  /**
   * Whether the reply of this attempt must not be shown, for example because the user has recalled
   * the message.
   */
  isStopped({ id, triggerId }: ReplyAttemptIds): boolean {
    return this.stoppedAttemptIds.has(id) || isGenerationSuppressed(this.recallGuard, triggerId);
  }

  /** Whether the user has recalled a message before the role read it. */
  isRecalled(userMessageId: string): boolean {
    return isGenerationSuppressed(this.recallGuard, userMessageId);
  }

  /**
   * Reserves one of the user's transfers for a reply, so that the role decides on it only once.
   * Returns false if another reply has reserved the transfer. The transfer stays reserved after the
   * decision, since other replies may still use an older copy of the chat, in which it is pending.
   */
  reserveTransfer(messageId: string): boolean {
    if (this.reservedTransferIds.has(messageId)) return false;
    this.reservedTransferIds.add(messageId);
    return true;
  }

  /**
   * Undoes `reserveTransfer` after the role's decision on a transfer has failed. The next reply can
   * then decide on the transfer.
   */
  releaseTransfer(messageId: string): void {
    this.reservedTransferIds.delete(messageId);
  }

  /** Stops all replies. Call this when the user clears the chat. */
  stopAll(): void {
    this.stop([...this.attempts.values()]);
  }

  /**
   * Stops attempts to get a reply, so that their remaining messages never appear. Red packets
   * (gifts of money) belong to the user already, so the chat shows them immediately.
   */
  private stop(attempts: readonly ReplyAttemptIds[]): void {
    for (const { id } of attempts) {
      const display = this.displays.get(id);
      const hiddenPackets = display?.messages.filter(
        (message) => undisplayedMessageIds.has(message.id) && isRedPacket(message),
      );
      hiddenPackets?.forEach((packet) => display?.show(packet));
      this.stoppedAttemptIds.add(id);
      this.finish(id);
    }
  }

  /**
   * Stops earlier replies to the same message that are still being fetched or displayed, because
   * `newMessages` replace them. Returns the messages of all earlier replies, which the caller must
   * delete. Leaves out messages that `newMessages` also contains.
   *
   * @param knownMessages The earlier replies that the caller has found in the chat. This function
   * adds replies that have arrived since.
   */
  stopEarlierReplies(
    attempt: ReplyAttemptIds,
    newMessages: readonly LocalMessage[],
    knownMessages: readonly LocalMessage[],
  ): LocalMessage[] {
    const isEarlierReply = ({ id, questionId }: ReplyAttemptIds) =>
      id !== attempt.id && questionId === attempt.questionId;
    const recent = [...this.recentReplies].filter(([other]) => isEarlierReply(other));
    recent.forEach(([other]) => this.recentReplies.delete(other));

    const earlierMessages = [...knownMessages, ...recent.flatMap(([, messages]) => messages)];
    const replaced = new Map(earlierMessages.map((message) => [message.id, message]));
    // After a crash, the app may fetch a reply that is already in the chat. Keep the messages of
    // this reply.
    newMessages.forEach(({ id }) => replaced.delete(id));

    const isShowingReplaced = ({ id }: ReplyAttemptIds) =>
      this.displays.get(id)?.messages.some((message) => replaced.has(message.id));
    const attempts = [...this.attempts.values()].filter((other) => other.id !== attempt.id);
    this.stop(attempts.filter((other) => isEarlierReply(other) || isShowingReplaced(other)));
    return [...replaced.values()];
  }

  /**
   * Stops all replies to a message that the user has recalled before the role read it. Returns the
   * messages of the replies that were being displayed.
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

  /**
   * Calls `show` for each message of a reply, and then ends the attempt to get this reply. While the
   * chat is open, there are delays between the messages, as if the role were typing.
   */
  display(
    attempt: ReplyAttemptIds,
    messages: LocalMessage[],
    show: (message: LocalMessage) => void,
    { hasTypingDelays = true } = {},
  ): void {
    this.recentReplies.set(attempt, messages);
    const end = () => this.finish(attempt.id);
    if (hasTypingDelays && this.screens.size > 0) {
      this.displays.start(attempt.id, messages, show, end);
    } else {
      messages.forEach(show);
      end();
    }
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

  private setStatus(status: ReplyStatus): void {
    for (const screen of this.screens) screen.setStatus(status);
  }
}

const getActiveRepliesByChat = memoizeUntilSignOut(() => new Map<string, ChatReplyManager>());

/**
 * Returns the object that manages the replies in a chat. The object stays the same until the user
 * signs out.
 */
export function getActiveChatReplies(contactId: string): ChatReplyManager {
  const chats = getActiveRepliesByChat();
  const chat = chats.get(contactId) ?? new ChatReplyManager();
  chats.set(contactId, chat);
  return chat;
}
