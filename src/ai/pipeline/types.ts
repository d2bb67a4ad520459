import type {
  Contact,
  LocalMessage,
  MomentItem,
  UserProfile,
  UserRecalledMessageAction,
} from '@/model';
import type { AiJobOptions, JobState, RequestCompletion } from '../jobs/completionJob';

/**
 * "streaming" while the role is replying; "error" if the last reply has failed; "streamed"
 * otherwise.
 */
export type ChatStatus = 'streamed' | 'streaming' | 'error';

export type MessagesUpdate = LocalMessage[] | ((current: LocalMessage[]) => LocalMessage[]);

/** Functions that change what an open chat shows. */
export interface ChatStateHandlers {
  setStatus: (status: ChatStatus) => void;
  setMessages: (update: MessagesUpdate) => void;
  /** Adds a message of the role to the list. The list may already have it. */
  showMessage: (message: LocalMessage) => void;
  /** The user's messages that the role has not read yet. */
  setUnreadMessageIds: (ids: string[]) => void;
}

interface ReplyCallbacks {
  /** Refetches the user's balance. */
  refetchAssets?: () => unknown;
  /** Resolves to the role with its current server record, for the prompt. */
  prepareContactForPrompt?: () => Promise<Contact | null | undefined>;
  /**
   * Called with each message of a role when it appears. Translates it if the user has chosen that.
   */
  handleAutoTranslate?: (message: LocalMessage) => void;
  /**
   * Called when a message has got a new reply. From then on, the app must not fetch earlier replies
   * to it.
   */
  forgetRepliesTo?: (messageId: string) => void;
}

/** The inputs of a reply, whether or not the chat is open. */
export interface ReplyInput {
  /** What the chat shows, oldest first. The pipeline reads missing messages from the database. */
  messages: LocalMessage[];
  /** Absent while the role is being loaded. */
  contact?: Contact;
  moments: MomentItem[];
  profile: UserProfile;
  callbacks: ReplyCallbacks;
  /** Stores the messages of this chat and uploads them. It never rejects. */
  syncMultipleMessages: (messages: LocalMessage[]) => Promise<unknown>;
  /** Asks another model than the server's. */
  askModel?: RequestCompletion;
}

/** The inputs of a reply in an open 1:1 chat. */
export interface AIGenerationInput extends ReplyInput {
  stateHandlers: ChatStateHandlers;
}

export interface GenerateOptions {
  /** Messages that were just added to the chat, and are missing in the given ones. */
  newMsgs?: LocalMessage[];
  /** The whole chat, instead of the given messages. */
  allMsgs?: LocalMessage[];
  /** An earlier reply to the last message. It is deleted as soon as the new reply is stored. */
  replaces?: LocalMessage[];
  /** The campaign for a red packet that the role sends with this reply. */
  redPacketActivityId?: string;
  /** Describes an event to which the role reacts in this reply. */
  extraSystemPrompt?: string;
  /** Leaves the decision on the user's transfers to another reply. */
  skipTransferDecision?: boolean;
  /** Replies even if the reply mode is "wait" and another reply is in progress. */
  bypassConcurrentGuard?: boolean;
  /** The title of the reply on the user's bill. */
  billTitle?: string;
  /** The user's message to answer, if it need not be the newest one. */
  questionId?: string;
  /** The job that is already writing the reply, from an earlier attempt. */
  jobId?: string;
  /**
   * The idempotency key. All attempts to get the same reply must use the same one, so that the user
   * pays only once.
   */
  idempotencyKey?: string;
  onJob?: AiJobOptions['onJob'];
  /** Called as soon as the reply is stored. From then on, the app must not ask for it again. */
  onStored?: () => void;
  /**
   * Whether the caller asks again when the network returns. If so, the chat shows no failure while
   * it is offline.
   */
  isRetriedWhenOnline?: boolean;
}

/** How an attempt to get a reply has ended. `jobState` says how far the model's job had come. */
export type ReplyOutcome =
  /** The role has replied. Its messages are stored, and its other actions have taken effect. */
  | { kind: 'replied' }
  /** The role has blocked the user instead of replying. */
  | { kind: 'blockedUser' }
  /**
   * The user has entered or left a story meanwhile, so the reply had the wrong form and was
   * dropped.
   */
  | { kind: 'storyModeChanged' }
  /** Instead of replying, the role has decided on a transfer, or on whether to unblock the user. */
  | { kind: 'decided' }
  /**
   * The caller has to ask again: an image is still being recognized, or the decision on a transfer
   * has failed.
   */
  | { kind: 'postponed' }
  /** The role was not asked, since it is not loaded. */
  | { kind: 'roleMissing' }
  /** The role was not asked, since the reply mode is "wait" and another reply is in progress. */
  | { kind: 'busy' }
  /**
   * The reply became unwanted, for example because the user has signed out or recalled the
   * question.
   */
  | { kind: 'cancelled'; jobState?: JobState }
  /**
   * The reply failed because there is no network. The user saw no failure, since the caller asks
   * again.
   */
  | { kind: 'offline' }
  /** The reply failed, and the user saw why. */
  | { kind: 'failed'; jobState?: JobState };

/** A message that the user has just recalled. */
export interface RecallReaction {
  /** The chat, with the message in its recalled form. */
  allMsgs: LocalMessage[];
  recalledAction: UserRecalledMessageAction;
  recalledMessageId: string;
}

export interface AIGeneration {
  /** Has the role reply. */
  handleGenerate: (options?: GenerateOptions) => Promise<ReplyOutcome>;
  /** Has the role send the red packet that a campaign has for every user. */
  handleGenerateFixedRedPacket: (activityId: string) => Promise<void>;
  /** Has the role react to a message that the user has recalled. */
  handleRecallReaction: (recall: RecallReaction) => Promise<ReplyOutcome>;
  /** Has the role reply again to the user's last message. */
  retryMessage: () => Promise<void>;
  /** Why the last reply failed, in the user's language. */
  errorMsg: string | null;
  /** Why the content review has refused the role's persona. If set, `errorMsg` is null. */
  auditErrorMsg: string | null;
  /** Whether the failed reply was to replace an earlier one, which is still there. */
  hasRetryFailed: boolean;
  clearErrorMsg: () => void;
}
