import type {
  Contact,
  LocalMessage,
  MomentItem,
  UserProfile,
  UserRecalledMessageAction,
} from '@/model';
import type { AiJobOptions, AskModel, JobState } from '../jobs/completionJob';

/** "streaming" while the role answers; "error" when the last reply failed. */
export type ChatStatus = 'streamed' | 'streaming' | 'error';

export type MessagesUpdate = LocalMessage[] | ((current: LocalMessage[]) => LocalMessage[]);

/** Changes what an open chat shows. */
export interface ChatStateHandlers {
  setStatus: (status: ChatStatus) => void;
  setMessages: (update: MessagesUpdate) => void;
  /** Shows a message of the role whose turn has come. The chat may have it already. */
  showMessage: (message: LocalMessage) => void;
  /** The user's messages that the role has not read yet. */
  setUnreadMessageIds: (ids: string[]) => void;
}

interface ReplyCallbacks {
  /** Fetches the user's balance again. */
  refetchAssets?: () => unknown;
  /** Resolves to the role with its current server record, for the prompt. */
  prepareContactForPrompt?: () => Promise<Contact | null | undefined>;
  /** Called with each message of a role when it appears, to translate it if the user wants that. */
  handleAutoTranslate?: (message: LocalMessage) => void;
  /** Called when a message has got a new reply, so that no earlier one is asked for any more. */
  forgetRepliesTo?: (messageId: string) => void;
}

/** A role, its chat and its user, whether or not the chat is open. */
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
  /** Replaces the backend's model. */
  askModel?: AskModel;
}

/** An open 1:1 chat, as it is now. */
export interface AIGenerationInput extends ReplyInput {
  stateHandlers: ChatStateHandlers;
}

export interface GenerateOptions {
  /** Messages that were just added to the chat, and are missing in the given ones. */
  newMsgs?: LocalMessage[];
  /** The whole chat, instead of the given messages. */
  allMsgs?: LocalMessage[];
  /** An earlier reply to the last of these messages. It is deleted once the new reply is stored. */
  replaces?: LocalMessage[];
  /** The campaign from which the role sends a red packet with this reply. */
  redPacketActivityId?: string;
  /** Describes an event to which the role reacts in this reply. */
  extraSystemPrompt?: string;
  /** Leaves the user's transfers to another reply. */
  skipTransferDecision?: boolean;
  /** Replies even if the reply mode is "wait" and another reply is in progress. */
  bypassConcurrentGuard?: boolean;
  /** The name of the reply on the user's bill. */
  billTitle?: string;
  /** The user's message to answer, if it need not be the newest one. */
  questionId?: string;
  /** The job that already writes the reply, since it was asked for before. */
  jobId?: string;
  /** The same key for each attempt to get this reply, so that it is paid for only once. */
  idempotencyKey?: string;
  onJob?: AiJobOptions['onJob'];
  /** Called as soon as the reply is stored. From then on it must not be asked for again. */
  onStored?: () => void;
  /** Whether the caller asks again when the network returns. If so, no failure is shown offline. */
  isRetriedWhenOnline?: boolean;
}

/** How an attempt to get a reply has ended. `jobState` is how far the model's job had come. */
export type ReplyOutcome =
  /** The model has written a reply, and the role has done what it says. */
  | { kind: 'answered'; /** The model's raw text. */ text: string }
  /** The role has decided on a transfer or on unblocking the user, perhaps with a few words. */
  | { kind: 'decided' }
  /** The caller has to ask again: an image is not understood yet, or a decision has failed. */
  | { kind: 'postponed' }
  /** The role was not asked: it is not loaded, or the reply mode is "wait" and it is replying. */
  | { kind: 'skipped' }
  /** Nobody wants the reply any more, for example because the user has signed out. */
  | { kind: 'cancelled'; jobState?: JobState }
  /** The reply failed without a network. Nothing was shown, since the caller asks again. */
  | { kind: 'offline' }
  /** The reply failed, and the user was told why. */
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
  /** Why the content review has refused the role's persona. */
  auditErrorMsg: string | null;
  /** Whether the reply that failed was to replace an earlier one, which is still there. */
  hasRetryFailed: boolean;
  clearErrorMsg: () => void;
}
