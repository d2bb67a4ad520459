import type { Contact, LocalMessage, MomentItem, UserProfile } from '@/model';
import type { PendingTransfersUpdate } from '@/roles/contacts';
import type { AiJobOptions } from '../jobs/completionJob';
import type { ReplyAction } from '../reply/replyAction';
import type { ReplyEffects } from './effects/useUpdateStatus';

/** "streaming" while the role answers; "error" when the last reply failed. */
export type ChatStatus = 'streamed' | 'streaming' | 'error';

export type MessagesUpdate = LocalMessage[] | ((current: LocalMessage[]) => LocalMessage[]);

/** Changes what an open chat shows. */
export interface ChatStateHandlers {
  setStatus: (status: ChatStatus) => void;
  setMessages: (update: MessagesUpdate) => void;
  /** The user's messages that the role has not read yet. */
  setUnreadMessageIds: (ids: string[]) => void;
}

export interface ReplyCallbacks {
  /** Asks for the balance again. */
  refetchAssets: () => unknown;
  updateContact: <K extends keyof Contact>(field: K, value: Contact[K], contactId?: string) => void;
  updateWholeContact: (contact: Contact) => void;
  /** The role as the next prompt should know it, after a look at the server. */
  prepareContactForPrompt?: () => Promise<Contact | null | undefined>;
  handleMessageActions: (actions: readonly ReplyAction[], contact?: Contact) => void;
}

/** An open 1:1 chat, as it is now. */
export interface AIGenerationInput {
  /** Oldest first. */
  messages: LocalMessage[];
  /** Absent while it is being loaded. */
  contact?: Contact;
  moments: MomentItem[];
  profile: UserProfile;
  stateHandlers: ChatStateHandlers;
  callbacks: ReplyCallbacks;
  /** Stores the messages of this chat and uploads them. It never rejects. */
  syncMultipleMessages: (messages: LocalMessage[]) => Promise<unknown>;
}

/** What a reply is made from, with what it sets off beside the chat. */
export interface ReplyInput extends Omit<AIGenerationInput, 'stateHandlers'> {
  updateContactPendingTransfers: (update: PendingTransfersUpdate) => void;
  processThoughts: ReplyEffects['processThoughts'];
  processReflection: ReplyEffects['processReflection'];
}

export interface GenerateOptions {
  /** Just appended to the chat, so that the given messages lack them. */
  newMsgs?: LocalMessage[];
  /** The whole chat, in place of the given messages. */
  allMsgs?: LocalMessage[];
  /** An earlier answer, which goes when this one is there. */
  replaces?: LocalMessage[];
  /** An event that the role is to react to in this reply. */
  extraSystemPrompt?: string;
  /** Answers even while another reply is under way in the reply mode "wait". */
  bypassConcurrentGuard?: boolean;
  /** What the bill calls the reply. */
  billTitle?: string;
  /** The reply was asked for before, and this job writes it. */
  jobId?: string;
  onJob?: AiJobOptions['onJob'];
  /** Called when the reply can no longer be lost. */
  onStored?: () => void;
}

export interface AIGeneration {
  /** Has the role answer. Resolves to the model's raw answer, if it got that far. */
  handleGenerate: (options?: GenerateOptions) => Promise<string | undefined>;
  /** Has the role answer the user's last message anew. */
  retryMessage: () => Promise<void>;
  /** Why the last reply failed, in words for the user. */
  errorMsg: string | null;
  /** The role's persona does not pass the content review. */
  auditErrorMsg: string | null;
  clearErrorMsg: () => void;
}
