import type {
  Contact,
  LocalMessage,
  MessageRecalledByUser,
  MomentItem,
  UserProfile,
} from '@/model';
import type {
  CompletionJobOptions,
  CompletionJobState,
  GetAiJsonFunction,
} from '../jobs/completionJob';

/**
 * Whether the role is replying ("streaming"), the role's last reply has failed ("error"), or
 * neither ("streamed").
 */
export type ReplyStatus = 'streamed' | 'streaming' | 'error';

export type MessagesUpdate = LocalMessage[] | ((current: LocalMessage[]) => LocalMessage[]);

export interface ChatScreenStateSetters {
  setStatus: (status: ReplyStatus) => void;
  setMessages: (update: MessagesUpdate) => void;
  /** Adds a message of the role, unless the chat already shows it. */
  showMessage: (message: LocalMessage) => void;
  /** Sets the ids of the user's messages that the role has not read yet. */
  setUnreadMessageIds: (ids: string[]) => void;
}

interface ReplyCallbacks {
  /** Refetches the user's balance after a paid request. */
  refetchAssets?: () => unknown;
  /** Fetches the role's current server record, and resolves to the updated role for the prompt. */
  prepareContactForPrompt?: () => Promise<Contact | null | undefined>;
  /**
   * Called with each message of a role when the chat shows it. Translates the message if the user
   * has enabled automatic translation.
   */
  handleAutoTranslate?: (message: LocalMessage) => void;
  /**
   * Called when a new reply to the message `messageId` has replaced the earlier replies. Cancels
   * the requests for earlier replies that are still pending.
   */
  forgetRepliesTo?: (messageId: string) => void;
}

/** Everything that the pipeline needs to write a reply. Also used for chats that are not open. */
export interface ReplyGenerationInput {
  /**
   * The messages that the chat shows, oldest first. If a prompt needs more messages, the pipeline
   * reads them from the database.
   */
  messages: LocalMessage[];
  /** Undefined while the role is being loaded. */
  contact?: Contact;
  moments: MomentItem[];
  profile: UserProfile;
  callbacks: ReplyCallbacks;
  /**
   * Stores messages of this chat on the device and uploads them. Never rejects, because failed
   * uploads are retried.
   */
  syncMultipleMessages: (messages: LocalMessage[]) => Promise<unknown>;
  /**
   * Sends a prompt to an AI model. By default, the pipeline uses `getAiJson`, which asks the
   * server's model.
   */
  askModel?: GetAiJsonFunction;
}

export interface ReplyInputForOpenChat extends ReplyGenerationInput {
  stateHandlers: ChatScreenStateSetters;
}

export type GenerateOptions = ReplyOptions & QuestionOptions;

type QuestionOptions =
  | {
      /**
       * The id of the user's message that the role answers. By default, this is the newest message.
       * The prompt contains no later messages of the user.
       */
      questionId?: string;
      replaces?: undefined;
    }
  | {
      questionId: string;
      /**
       * All messages of the role between the message `questionId` and the user's next message. The
       * prompt for the new reply contains no messages after `questionId`.
       */
      replaces: LocalMessage[];
    };

interface ReplyOptions {
  /** New messages that the chat's list does not contain yet. Ignored if `allMsgs` is set. */
  newMsgs?: LocalMessage[];
  /**
   * The messages of the chat. By default, the messages that the chat shows, followed by `newMsgs`.
   */
  allMsgs?: LocalMessage[];
  /**
   * The id of a campaign. If set, the role sends a red packet (a gift of money) with this reply.
   */
  redPacketActivityId?: string;
  /** The description of an event to which the role reacts in this reply. */
  extraSystemPrompt?: string;
  /** Whether to reply without first asking the role to accept or reject pending transfers. */
  skipTransferDecision?: boolean;
  /**
   * Whether to reply even while another reply is in progress. By default, the reply mode "wait"
   * does not allow this.
   */
  bypassConcurrentGuard?: boolean;
  /** The title of the reply on the user's bill. */
  billTitle?: string;
  /** The id of a job from an earlier attempt, which is already writing the reply. */
  jobId?: string;
  /**
   * The idempotency key. All attempts to get the same reply must use the same key, so that the user
   * pays only once.
   */
  idempotencyKey?: string;
  onJob?: CompletionJobOptions['onJob'];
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
 * How an attempt to get a reply has ended. Some outcomes contain `jobState`, the last known state
 * of the server's job that writes the reply.
 */
export type ReplyOutcome =
  /** The role has replied. Its messages are stored, and its other actions have taken effect. */
  | { kind: 'replied' }
  /** The role has blocked the user instead of replying. */
  | { kind: 'blockedUser' }
  /**
   * The user has switched the story mode on or off while the model was replying. The reply was
   * dropped, because each mode uses a different reply format.
   */
  | { kind: 'storyModeChanged' }
  /**
   * Instead of replying, the role has decided whether to accept a transfer or to unblock the user.
   * The decision on a transfer may still be in progress, if another attempt has requested it.
   */
  | { kind: 'decided' }
  /**
   * There is no reply yet, because an image or a recording is still being recognised, or because
   * the request for the role's decision on a transfer has failed. The caller must request the reply
   * again.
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
  | { kind: 'cancelled'; jobState?: CompletionJobState }
  /**
   * The device is offline. The chat shows no error, because the app requests the reply again later.
   */
  | { kind: 'offline' }
  /** The reply failed, and the chat shows the reason. */
  | { kind: 'failed'; jobState?: CompletionJobState };

/** The input for the role's reaction when the user recalls a message. */
export interface MessageRecalledByUserEvent {
  /** All messages of the chat. The recalled message is already marked as recalled. */
  allMsgs: LocalMessage[];
  recalledAction: MessageRecalledByUser;
  recalledMessageId: string;
}

export interface RoleReplyFunctions {
  /** Requests a reply from the role. */
  handleGenerate: (options?: GenerateOptions) => Promise<ReplyOutcome>;
  /**
   * Requests the red packet (a gift of money) that each user receives once during a campaign. The
   * role sends it as a message.
   */
  handleGenerateFixedRedPacket: (campaignId: string) => Promise<void>;
  /** Requests the role's reaction to a message that the user has recalled. */
  handleRecallReaction: (recall: MessageRecalledByUserEvent) => Promise<ReplyOutcome>;
  /** Requests another reply to the user's last message. */
  retryMessage: () => Promise<void>;
  /** Why the last reply failed, in the user's language. */
  errorMsg: string | null;
  /**
   * The error text if the last reply has failed because moderation has rejected the role's
   * description. The text of other errors is in `errorMsg`.
   */
  auditErrorMsg: string | null;
  /**
   * Whether the user has requested another version of a reply, and the request has failed. The old
   * reply then stays in the chat.
   */
  hasRetryFailed: boolean;
  clearErrorMsg: () => void;
}
