import type { LocalMessage, MessageSenderType } from './message';

export type Gender = 'male' | 'female' | 'other';

/** How often a role uses an optional feature, such as stickers. */
export type FeatureUseFrequency = 'always' | 'sometimes' | 'never';

export type RoleReviewStatus =
  | 'ACTIVE'
  | 'INITIAL_REVIEW_PENDING'
  | 'INITIAL_REVIEW_REJECTED'
  | 'UPDATE_REVIEW_PENDING'
  | 'UPDATE_REVIEW_REJECTED';

export interface ContactVoice {
  /** The id of a built-in voice or of a voice that the user has cloned. */
  voiceId?: string;
  frequency: FeatureUseFrequency;
  voiceName?: string;
}

export interface AutoSummary {
  enabled: boolean;
  /** How many new messages must arrive before the AI summarises the chat again. */
  interval: number;
  lastSummaryIndex?: number;
  lastSummarizedAt?: number;
  prompt?: string;
  summary?: string;
}

/** Something that a role remembers about the user or the chat. */
export interface MemoryItem {
  /** At most 500 characters. */
  content: string;
  /** The server's id. Missing until the memory is uploaded. */
  id?: string;
  /**
   * The id that the device has created for the memory. Prevents duplicates if the upload is
   * retried.
   */
  clientMemoryId?: string;
  clientMemoryTs?: number;
  syncFailedReason?: string;
  /** Whether the memory has changes that the server has not accepted yet. */
  pendingUpdate?: boolean;
}

/** The preview of a chat in the list of chats: its newest message. */
export interface LastMessageInfo {
  lastMessage: string;
  lastMessageRole?: MessageSenderType;
  lastMessageTime?: number;
  lastMessageType?: string;
}

/** The state of a role's chat, such as its newest message and whether it is pinned. */
export interface ContactListState extends Partial<LastMessageInfo> {
  /** Empty if the chat has no messages. Undefined if the newest message was never fetched. */
  lastMessage?: string;
  lastAssistantMessage?: LastMessageInfo;
  status?: string;
  isBusy?: boolean;
  pinned?: boolean;
  pinnedAt?: number;
  /**
   * Whether the user has pinned or unpinned the chat on this device, and the server does not know
   * this yet.
   */
  hasOwnPin?: boolean;
  interactionCount?: number;
  pendingTransferMessages?: LocalMessage[];
  pendingRedPacketMessages?: LocalMessage[];
}

/** A role: an AI character that the user chats with. Its id is also the id of its 1:1 chat. */
export interface Contact extends ContactListState {
  id: string;
  name: string;

  serverId?: string;
  /** The id of the chat's conversation on the server. Missing until this device has received it. */
  cid?: string;
  /** The id of the public role from which this one was copied. */
  templateId?: string;
  creationMode?: 'basic' | 'professional';
  deleted?: boolean;
  /**
   * Whether this role, or the public role that it was copied from, no longer exists on the server.
   */
  sourceDeleted?: boolean;

  gender?: Gender;
  /** A URL, the name of a file on the device, or an image in the app's bundle. */
  avatar?: string | number;
  backgrounds?: string[];
  aiPersona?: string;
  speakingStyle?: string;
  commonExpressions?: string;
  greeting?: string;
  age?: string;
  height?: string;
  birthday?: string;
  appearance?: string;
  identity?: string;
  intro?: string;
  firstMeeting?: string;
  creatorName?: string;
  creatorWords?: string;

  myPersona?: string;
  /** The minimum and maximum number of messages in a reply. */
  msgRange?: [number, number];
  /** How many recent messages the AI model gets. */
  memoryCount?: number;
  stickersFrequency?: FeatureUseFrequency;
  pokeFrequency?: FeatureUseFrequency;
  momentFrequency?: FeatureUseFrequency;
  disableSticker?: boolean;
  disableTap?: boolean;
  disableActionDescription?: boolean;
  allowTransfer?: boolean;
  languageCode?: string;
  voice?: ContactVoice;
  tapSuffix?: string;
  autoSummary?: AutoSummary;
  /** An image on this device that is shown behind the chat. */
  background?: string;

  /**
   * A short description for the AI that directs group chats. Generated once, and never uploaded.
   */
  groupBriefCard?: string;

  memories?: string;
  memoryList?: MemoryItem[];

  reviewStatus?: RoleReviewStatus;
  viewerStatus?: string;
  canChat?: boolean;
  canEdit?: boolean;
  canEditReason?: string;
  settingVersion?: string | number;
  /**
   * Only for copies of a public role: a version that changes when the user edits the copy.
   * `settingVersion` also changes when the public role is updated.
   */
  ownVersion?: string | number;
  roleType?: string;

  /** Whether the role has blocked the user. */
  blocked?: boolean;
  blockedByUser?: boolean;
}

/** The number of unread messages in a chat. Chats without unread messages have no entry. */
export interface UnreadEntry {
  contactId: string;
  count: number;
  firstMessageId?: string;
}

/** The id of the built-in assistant that sends announcements. */
export const OFFICIAL_ASSISTANT_ID = 'official-assistant';
