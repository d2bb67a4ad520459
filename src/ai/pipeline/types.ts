import type {
  Contact,
  LocalMessage,
  MomentItem,
  UserProfile,
  UserRecalledMessageAction,
} from '@/model';
import type { AiJobOptions, AskModel } from '../jobs/completionJob';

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
  /** Asks for the balance again. */
  refetchAssets?: () => unknown;
  /** The role as the next prompt should know it, after a look at the server. */
  prepareContactForPrompt?: () => Promise<Contact | null | undefined>;
  /** Told of each message of a role when it shows, for those who have them translated. */
  handleAutoTranslate?: (message: LocalMessage) => void;
  /** Told when a message has a new answer, so that no earlier one is waited for any more. */
  forgetRepliesTo?: (messageId: string) => void;
}

/** A role, its chat and its user: all that a reply is made from, with or without a screen. */
export interface ReplyInput {
  /** What the chat shows, oldest first. The store adds what is missing. */
  messages: LocalMessage[];
  /** Absent while it is being loaded. */
  contact?: Contact;
  moments: MomentItem[];
  profile: UserProfile;
  callbacks: ReplyCallbacks;
  /** Stores the messages of this chat and uploads them. It never rejects. */
  syncMultipleMessages: (messages: LocalMessage[]) => Promise<unknown>;
  /** Who writes the replies, if not the backend's model. */
  askModel?: AskModel;
}

/** An open 1:1 chat, as it is now. */
export interface AIGenerationInput extends ReplyInput {
  stateHandlers: ChatStateHandlers;
}

export interface GenerateOptions {
  /** Just appended to the chat, so that the given messages lack them. */
  newMsgs?: LocalMessage[];
  /** The whole chat, in place of the given messages. */
  allMsgs?: LocalMessage[];
  /** An earlier answer to the last of these messages, which goes when this one is there. */
  replaces?: LocalMessage[];
  /** The campaign from which the role gives a red packet with this reply. */
  redPacketActivityId?: string;
  /** An event that the role is to react to in this reply. */
  extraSystemPrompt?: string;
  /** Leaves the user's transfers to another reply. */
  skipTransferDecision?: boolean;
  /** Answers even while another reply is under way in the reply mode "wait". */
  bypassConcurrentGuard?: boolean;
  /** What the bill calls the reply. */
  billTitle?: string;
  /** The user's message that is to be answered, where it need not be the newest one. */
  questionId?: string;
  /** The reply was asked for before, and this job writes it. */
  jobId?: string;
  /** The same for each try to get this reply. */
  idempotencyKey?: string;
  onJob?: AiJobOptions['onJob'];
  /** Called when the reply can no longer be lost. */
  onStored?: () => void;
  /** Called when there is no reply yet and no word of it to the user: it has to be asked for again. */
  onPutOff?: () => void;
  /** Whether a reply that has just failed is asked for again, so that there is nothing to tell. */
  isAskedAgain?: () => Promise<boolean>;
}

/** A message that the user has just taken back. */
export interface RecallReaction {
  /** The chat, with the message in its recalled form. */
  allMsgs: LocalMessage[];
  recalledAction: UserRecalledMessageAction;
  recalledMessageId: string;
}

export interface AIGeneration {
  /** Has the role answer. Resolves to the model's raw answer, if it got that far. */
  handleGenerate: (options?: GenerateOptions) => Promise<string | undefined>;
  /** Has the role give the red packet that a campaign has for everybody. */
  handleGenerateFixedRedPacket: (activityId: string) => Promise<void>;
  /** Has the role react to a message that the user has taken back. */
  handleRecallReaction: (recall: RecallReaction) => Promise<string | undefined>;
  /** Has the role answer the user's last message anew. */
  retryMessage: () => Promise<void>;
  /** Why the last reply failed, in words for the user. */
  errorMsg: string | null;
  /** The role's persona does not pass the content review. */
  auditErrorMsg: string | null;
  /** The reply that failed was to take the place of an earlier one, which is still there. */
  hasRetryFailed: boolean;
  clearErrorMsg: () => void;
}
