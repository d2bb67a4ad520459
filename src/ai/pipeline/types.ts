import type {
  Contact,
  LocalMessage,
  MomentItem,
  UserProfile,
  UserRecalledMessageAction,
} from '@/model';
import type { AiJobOptions, AiJobState, AskModelFunction } from '../jobs/completionJob';

/**
 * "streaming" while the role is replying, "error" after a failed reply, and "streamed" in all other
 * cases.
 */
export type ReplyStatus = 'streamed' | 'streaming' | 'error';

export type MessagesUpdate = LocalMessage[] | ((current: LocalMessage[]) => LocalMessage[]);

/** Functions that change what an open chat shows. */
export interface ChatStateHandlers {
  setStatus: (status: ReplyStatus) => void;
  setMessages: (update: MessagesUpdate) => void;
  /** Adds a message of the role, unless the chat already shows it. */
  showMessage: (message: LocalMessage) => void;
  /** Sets which of the user's messages the role has not read yet. */
  setUnreadMessageIds: (ids: string[]) => void;
}

interface ReplyCallbacks {
  /** Refetches the user's balance. */
  refetchAssets?: () => unknown;
  /** Fetches the role's current server record, and resolves to the updated role for the prompt. */
  prepareContactForPrompt?: () => Promise<Contact | null | undefined>;
  /**
   * Called with each message of a role when the chat shows it. Translates the message if the user
   * has enabled automatic translation.
   */
  handleAutoTranslate?: (message: LocalMessage) => void;
  /**
   * Called with the id of a user's message after a new reply to it has replaced the earlier
   * replies. Stops the app from requesting the earlier replies again.
   */
  forgetRepliesTo?: (messageId: string) => void;
}

/** The inputs of a reply, whether or not the chat is open. */
export interface ReplyInput {
  /**
   * The messages that the chat shows, oldest first. The pipeline reads missing messages from the
   * database.
   */
  messages: LocalMessage[];
  /** Undefined while the role is being loaded. */
  contact?: Contact;
  moments: MomentItem[];
  profile: UserProfile;
  callbacks: ReplyCallbacks;
  /**
   * Stores messages of this chat on the device and uploads them. Never rejects, since failed
   * uploads are repeated.
   */
  syncMultipleMessages: (messages: LocalMessage[]) => Promise<unknown>;
  /** Asks a custom model. By default, the pipeline asks the server's model. */
  askModel?: AskModelFunction;
}

/** The inputs of a reply in an open 1:1 chat. */
export interface OpenChatReplyInput extends ReplyInput {
  stateHandlers: ChatStateHandlers;
}

export interface GenerateOptions {
  /** New messages that `messages` does not contain yet. */
  newMsgs?: LocalMessage[];
  /** The current messages of the chat. If set, `messages` and `newMsgs` are ignored. */
  allMsgs?: LocalMessage[];
  /**
   * The earlier reply that the new reply replaces. It is deleted as soon as the new reply is
   * stored. If this option is set, the last message in `allMsgs` must be the user's message to
   * which the role replies.
   */
  replaces?: LocalMessage[];
  /**
   * The id of a campaign. If set, the role sends a red packet (a gift of money) with this reply.
   */
  redPacketActivityId?: string;
  /** The description of an event to which the role reacts in this reply. */
  extraSystemPrompt?: string;
  /** Whether to reply without deciding on the user's pending transfers first. */
  skipTransferDecision?: boolean;
  /** Whether to reply even if the reply mode is "wait" and another reply is in progress. */
  bypassConcurrentGuard?: boolean;
  /** The title of the reply on the user's bill. */
  billTitle?: string;
  /**
   * The id of the user's message to answer. Defaults to the newest message. Later messages of the
   * user are left out of the prompt.
   */
  questionId?: string;
  /** The id of a job from an earlier attempt, which is already writing the reply. */
  jobId?: string;
  /**
   * The idempotency key. All attempts to get the same reply must use the same key, so that the user
   * pays only once.
   */
  idempotencyKey?: string;
  onJob?: AiJobOptions['onJob'];
  /**
   * Called as soon as the reply is stored. After that, the caller must not request the reply again.
   */
  onStored?: () => void;
  /**
   * Whether the caller requests the reply again when the network returns. If so, the chat shows no
   * error while the device is offline.
   */
  isRetriedWhenOnline?: boolean;
}

/**
 * How an attempt to get a reply has ended. `jobState` is the last known state of the model's job.
 */
export type ReplyOutcome =
  /** The role has replied. Its messages are stored, and its other actions have taken effect. */
  | { kind: 'replied' }
  /** The role has blocked the user instead of replying. */
  | { kind: 'blockedUser' }
  /**
   * The user has switched the story mode on or off during the request. The reply had the wrong
   * format and was dropped.
   */
  | { kind: 'storyModeChanged' }
  /** Instead of replying, the role has decided on a transfer or on unblocking the user. */
  | { kind: 'decided' }
  /**
   * There is no reply yet, and the caller has to request it again: an image is still being
   * recognised, or the decision on a transfer has failed.
   */
  | { kind: 'postponed' }
  /** The reply was not requested, because the role is not loaded yet. */
  | { kind: 'roleMissing' }
  /**
   * The reply was not requested, because another reply is in progress and the reply mode is "wait".
   */
  | { kind: 'busy' }
  /**
   * The reply was cancelled, for example because the user has signed out or recalled the message.
   */
  | { kind: 'cancelled'; jobState?: AiJobState }
  /**
   * The reply failed because there is no network. The chat shows no error, since the caller
   * requests the reply again.
   */
  | { kind: 'offline' }
  /** The reply failed, and the chat shows the reason. */
  | { kind: 'failed'; jobState?: AiJobState };

/** A message that the user has just recalled. */
export interface RecalledUserMessage {
  /** All messages of the chat. The recalled message is already marked as recalled. */
  allMsgs: LocalMessage[];
  recalledAction: UserRecalledMessageAction;
  recalledMessageId: string;
}

export interface UseAIGenerationResult {
  /** Requests a reply from the role. */
  handleGenerate: (options?: GenerateOptions) => Promise<ReplyOutcome>;
  /**
   * Requests the red packet (a gift of money) that each user receives once during a campaign. The
   * role sends it as a message.
   */
  handleGenerateFixedRedPacket: (activityId: string) => Promise<void>;
  /** Requests the role's reaction to a message that the user has recalled. */
  handleRecallReaction: (recall: RecalledUserMessage) => Promise<ReplyOutcome>;
  /** Requests another reply to the user's last message. */
  retryMessage: () => Promise<void>;
  /** Why the last reply failed, in the user's language. */
  errorMsg: string | null;
  /** Why moderation has refused the role's persona. If set, `errorMsg` is null. */
  auditErrorMsg: string | null;
  /**
   * Whether the failed request was for a new version of an earlier reply. The earlier reply stays
   * in the chat.
   */
  hasRetryFailed: boolean;
  clearErrorMsg: () => void;
}
